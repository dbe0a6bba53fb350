using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Lists the templates of elements, and what the first of them brings along for all.</summary>
public sealed class StyleContent : Asset
{
    public List<string> styleContentList = [];
    public string[]? depTexturePaths, depMatPaths, depShaderPaths, fontsPaths;
}
