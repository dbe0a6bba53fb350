namespace Vorn.Script;

/// <summary>
/// Exposes a member, or a type with all its public members, to Lua. Scripts can reach nothing else. The binding is generated
/// from these attributes at build time.
/// </summary>
[AttributeUsage(
    AttributeTargets.Class | AttributeTargets.Struct | AttributeTargets.Enum | AttributeTargets.Delegate | AttributeTargets.Method
    | AttributeTargets.Property | AttributeTargets.Field | AttributeTargets.Constructor)]
public sealed class ForScriptsAttribute : Attribute;
