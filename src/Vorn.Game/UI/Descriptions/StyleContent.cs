using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Lists the element templates and their shared dependencies, which are loaded with the first template.</summary>
public sealed class StyleContent : Asset
{
    public List<string> styleContentList = [];
    public string[]? depTexturePaths, depMatPaths, depShaderPaths, fontsPaths;
}
