namespace Vorn.Core;

/// <summary>A diagnostic record of one resource that a scene uses.</summary>
public sealed class InfoCollectSceneVO
{
    public string resname = "";
    public string restype = "";
    public string resbelong = "";
    public string resscene = "";
    public string resdup = "";
    public string resversion = "";
}
