using Vorn.Engine;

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
    /// <summary>Pixels; what most texts of the interface have.</summary>
    const int UsualSize = 24;

    public static FontLab Instance => Shared.Of<FontLab>();

    static string Letters => string.Concat(Enumerable.Range(' ', '~' - ' ' + 1).Select(static code => (char)code));

    protected override void OnNewResLoaded(string resName, object? obj)
    {
        if (obj == null) return;
        var font = obj as Font;
        if (resName.Contains("special")) StaticModuleFunc.SpecialFont = font;
        else StaticModuleFunc.DefaultFont = font;
        if (font != null) font.Request(Letters, UsualSize);
        else CustomDebug.LogError($"[Font] FontLab.OnNewResLoaded load font error, font is null ! resname:{resName}");
    }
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
