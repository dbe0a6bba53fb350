namespace Vorn.Core;

/// <summary>A look from the belongings table: item ids and their model names.</summary>
public sealed class ConfigAvatar
{
    public int bodyId, headId, mainhandId, mountId, wingId;
    public string? headName, bodyName, mainHandName, offHandName;
}
