namespace Vorn.Core;

/// <summary>
/// Stands in a patch on a static method that takes the place of one of the game's. It has the same parameters; in place of an
/// instance method, the object comes first.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class ReplacesAttribute(Type type, string method) : Attribute
{
    public Type Type => type;

    public string Method => method;
}
