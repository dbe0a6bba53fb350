namespace Vorn.Script;

/// <summary>
/// Marks what scripts may use: a member, or a class with all its public members. Nothing else can be reached by them. The
/// binding is made of these marks when the program is built.
/// </summary>
[AttributeUsage(
    AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Enum | AttributeTargets.Delegate | AttributeTargets.Method
    | AttributeTargets.Property | AttributeTargets.Field | AttributeTargets.Constructor)]
public sealed class ForScriptsAttribute : Attribute;
