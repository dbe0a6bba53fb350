namespace Vorn.Core;

/// <summary>
/// Marks a static method in a patch assembly as the replacement for a game method. It must have the same parameters, preceded
/// by the instance if it replaces an instance method.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class ReplacesAttribute(Type type, string method) : Attribute
{
    public Type Type => type;

    public string Method => method;
}
