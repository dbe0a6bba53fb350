namespace Vorn.Core;

public sealed class AnimationClipLab : AbstractBaseLab
{
    public static AnimationClipLab Instance => Shared.Of<AnimationClipLab>();
}

/// <summary>The controllers that say which clip an animator plays.</summary>
public sealed class AnimatorLab : AbstractBaseLab
{
    public static AnimatorLab Instance => Shared.Of<AnimatorLab>();
}

public sealed class AudioClipLab : AbstractBaseLab
{
    public static AudioClipLab Instance => Shared.Of<AudioClipLab>();
}

public sealed class FontLab : AbstractBaseLab
{
    public static FontLab Instance => Shared.Of<FontLab>();
}

public sealed class MaterialLab : AbstractBaseLab
{
    public static MaterialLab Instance => Shared.Of<MaterialLab>();

    /// <summary>True for a material of which each interface element has to make its own copy.</summary>
    public static bool ShouldMatChanglable(string resPath) => resPath == "ui/mat/mat_blood.bndl"; // sic
}

public sealed class MeshLab : AbstractBaseLab
{
    public static MeshLab Instance => Shared.Of<MeshLab>();
}

/// <summary>The templates of scene objects.</summary>
public sealed class PrefabLab : AbstractBaseLab
{
    public static PrefabLab Instance => Shared.Of<PrefabLab>();
}

/// <summary>Data records.</summary>
public sealed class ScriptableObjLab : AbstractBaseLab
{
    public static ScriptableObjLab Instance => Shared.Of<ScriptableObjLab>();
}

public sealed class ShaderLab : AbstractBaseLab
{
    public static ShaderLab Instance => Shared.Of<ShaderLab>();
}

public sealed class TextureLab : AbstractBaseLab
{
    public static TextureLab Instance => Shared.Of<TextureLab>();
}

/// <summary>The templates of interface elements.</summary>
public sealed class UIComplLab : AbstractBaseLab
{
    public static UIComplLab Instance => Shared.Of<UIComplLab>();
}
