/*
 * Gets glyphs rendered before texts need them and lets scripts force a rebuild of the font atlas.
 * The fonts, the log switch and the character set live in the FontCharacters object held by State.
 * LoadCNText and AppendText extend the set and request its glyphs at once, but only for fonts
 * already assigned. Rebuilds go through a tracker component on the MainUpdate object.
 */
using System.Runtime.CompilerServices;
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

// Glyph pre-rendering. Texts update automatically when glyphs move in the font atlas, but scripts can also force a rebuild.
public static partial class StaticModuleFunc
{
    public static Font? DefaultFont { get => Characters.DefaultFont; set => Characters.DefaultFont = value; }

    public static Font? SpecialFont { get => Characters.SpecialFont; set => Characters.SpecialFont = value; }

    /// <summary>Enables diagnostic logging for fonts.</summary>
    public static bool IsLogFontDebug { get => Characters.IsLogFontDebug; set => Characters.IsLogFontDebug = value; }

    static FontCharacters Characters => State.Characters;

    static SceneObject Root => MainUpdate.Instance.Object;

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void LoadCNText() => Characters.LoadCNText();

    /// <summary>
    /// Call this after assigning a font, since the setters request no glyphs themselves.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void UpdateFontTexture() => Characters.UpdateFontTexture();

    /// <summary>
    /// Each call requests the whole accumulated set again for both fonts, so one long text costs
    /// less than many short ones.
    /// </summary>
    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void AppendText(string text) => Characters.Append(text);

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void AddFontTracker()
    {
        // GetOrAdd keeps a single tracker however often this is called.
        var tracker = Root.GetOrAdd<DynamicFontTextureRebuildTracker>();
        if (IsLogFontDebug) CustomDebug.Log2File($"[Font] AddFontTracker ,success:{tracker.Exists()}", LogLevel.Info);
    }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void RemoveFontTracker()
    {
        // Removed immediately so that the lookup on the next line already sees the result.
        Root.Get<DynamicFontTextureRebuildTracker>()?.DestroyNow();
        var isGone = Root.Get<DynamicFontTextureRebuildTracker>() == null;
        if (IsLogFontDebug) CustomDebug.Log2File($"[Font] RemoveFontTracker ,success:{isGone}", LogLevel.Info);
    }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public static void ForceRebuildFont()
    {
        // Works without an earlier AddFontTracker; a tracker added here stays until
        // RemoveFontTracker.
        Root.GetOrAdd<DynamicFontTextureRebuildTracker>().ForceRebuildFont();
        var (normal, special) = (Describe(DefaultFont), Describe(SpecialFont));
        // Logged even when IsLogFontDebug is off.
        CustomDebug.Log2File($"[Font] After ForceRebuildFont ,DefaultFont:{normal} ,SpecialFont:{special}", LogLevel.Info);

        static string Describe(Font? font) =>
            font.Exists() ? $"{font.Name}-size({font.Atlas.Width}x{font.Atlas.Height})" : "-";
    }
}
