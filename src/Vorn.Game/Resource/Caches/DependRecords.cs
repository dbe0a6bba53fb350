using Vorn.Engine;

namespace Vorn.Core;

// Asset dependency records written by the build. Fields hold logical paths unless their name ends in "Name".

/// <summary>Has the same name as its material.</summary>
public sealed class MatAndDependRes : Asset
{
    public string[]? shaderArray, textureArray;
}

/// <summary>Has the same name as its animator controller.</summary>
public sealed class AnimatorAndDependRes : Asset
{
    public string[]? aniClipArray;
}

/// <summary>A part of an actor's body.</summary>
public sealed class PartAsset : Asset
{
    public string meshName = "", matName = "";
}

/// <summary>A scene prefab and its dependencies. Embedded in larger records.</summary>
public sealed class PrefabAndDependRes
{
    public string prefabName = "", prefabPath = "";
    public string[]? materialPath, meshPath, shaderPath, texturePath;
}

/// <summary>A UI prefab and its dependencies. Embedded in the style record.</summary>
public sealed class UIAndDependRes
{
    public string preafabName = ""; // sic
    public string[]? depMatPaths, depTexPaths, depShaderPaths, fontPaths;
}
