using Vorn.Engine;

namespace Vorn.Core;

// What assets need, as the build writes it down. All of them hold logical paths unless they say "name".

/// <summary>Named like the material.</summary>
public sealed class MatAndDependRes : Asset
{
    public string[]? shaderArray, textureArray;
}

/// <summary>Named like the animator's controller.</summary>
public sealed class AnimatorAndDependRes : Asset
{
    public string[]? aniClipArray;
}

/// <summary>A part of an actor's body.</summary>
public sealed class PartAsset : Asset
{
    public string meshName = "", matName = "";
}

/// <summary>A template of scene objects; a part of larger records.</summary>
public sealed class PrefabAndDependRes
{
    public string prefabName = "", prefabPath = "";
    public string[]? materialPath, meshPath, shaderPath, texturePath;
}

/// <summary>A template of an interface element; a part of the style record.</summary>
public sealed class UIAndDependRes
{
    public string preafabName = ""; // sic
    public string[]? depMatPaths, depTexPaths, depShaderPaths, fontPaths;
}
