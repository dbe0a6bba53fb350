/*
 * Splits the asset cache by kind: each class inherits its behaviour from AbstractBaseLab, and its
 * Instance property gets the object from Shared.Of. DependenceInfo relies on the split, requesting
 * shaders, textures, meshes, materials and clips from separate caches and clearing just the kinds
 * it used. Only FontLab adds a step on load, handing the font to StaticModuleFunc.
 */
using Vorn.Engine;

namespace Vorn.Core;

public sealed class AnimationClipLab : AbstractBaseLab
{
    public static AnimationClipLab Instance => Shared.Of<AnimationClipLab>();
}

/// <summary>Caches animator controllers.</summary>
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
    /// <summary>The most common UI font size, in pixels.</summary>
    const int CommonFontSize = 24;

    public static FontLab Instance => Shared.Of<FontLab>();

    /// <summary>
    /// Codes 32 to 126: '~' - ' ' + 1 = 126 - 32 + 1 = 95 characters, the + 1 keeping '~' itself
    /// in.
    /// </summary>
    static string PrintableAscii => string.Concat(Enumerable.Range(' ', '~' - ' ' + 1).Select(static code => (char)code));

    /// <summary>
    /// The path picks the slot: one containing "special", in lower case, sets SpecialFont, any
    /// other DefaultFont, so a later font replaces the earlier one in its slot.
    /// </summary>
    protected override void OnNewResLoaded(string resName, object? obj)
    {
        // A null leaves the current fonts in place.
        if (obj == null) return;
        var font = obj as Font;
        if (resName.Contains("special")) StaticModuleFunc.SpecialFont = font;
        else StaticModuleFunc.DefaultFont = font;
        if (font != null) font.Request(PrintableAscii, CommonFontSize);
        else CustomDebug.LogError($"[Font] FontLab.OnNewResLoaded load font error, font is null ! resname:{resName}");
    }
}

public sealed class MaterialLab : AbstractBaseLab
{
    public static MaterialLab Instance => Shared.Of<MaterialLab>();

    /// <summary>True if each UI element needs its own copy of the material.</summary>
    public static bool ShouldMatChanglable(string resPath) => resPath == "ui/mat/mat_blood.bndl"; // sic
}

public sealed class MeshLab : AbstractBaseLab
{
    public static MeshLab Instance => Shared.Of<MeshLab>();
}

/// <summary>Caches scene prefabs.</summary>
public sealed class PrefabLab : AbstractBaseLab
{
    public static PrefabLab Instance => Shared.Of<PrefabLab>();
}

/// <summary>Caches data records.</summary>
public sealed class ScriptableObjLab : AbstractBaseLab
{
    public static ScriptableObjLab Instance => Shared.Of<ScriptableObjLab>();
}

/// <summary>
/// ResLoader sets KeepAlive from the word "shader" in the path, not from membership of this cache.
/// </summary>
public sealed class ShaderLab : AbstractBaseLab
{
    public static ShaderLab Instance => Shared.Of<ShaderLab>();
}

public sealed class TextureLab : AbstractBaseLab
{
    public static TextureLab Instance => Shared.Of<TextureLab>();
}

/// <summary>Caches UI prefabs.</summary>
public sealed class UIComplLab : AbstractBaseLab
{
    public static UIComplLab Instance => Shared.Of<UIComplLab>();
}
