/*
 * Keeps the styles and areas of two version labels and draws them on request. SetFont and
 * UpdateLayout prepare what Draw uses, and UpdateLayout has to run again when the screen size
 * changes.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The installed and the newest version, in the lower corners of the loading screen.</summary>
sealed class VersionLabels
{
    const int fontSize = 20;

    readonly GuiStyle versionStyleLeft = new() { Size = fontSize, Anchor = TextAnchor.MiddleLeft };
    readonly GuiStyle versionStyleRight = new() { Size = fontSize, Anchor = TextAnchor.MiddleRight };
    Rect rectCurVersion, rectTargetVersion;

    public void SetFont(Font? font) => versionStyleLeft.Font = versionStyleRight.Font = font;

    public void UpdateLayout(ReferenceScreen screen)
    {
        // The left margin is a fixed 10 pixels, while the right label's margin scales: 720 - 650 -
        // 60 = 10 design units.
        rectCurVersion = screen.ToScreenRect(0, 580, 60, 60) with { X = 10 };
        rectTargetVersion = screen.ToScreenRect(650, 580, 60, 60);
    }

    public void Draw(Gui gui)
    {
        // This check guards both labels, the later one just the right label.
        if (Config.version == "") return;
        gui.Label(rectCurVersion, Format(GameTips.Cur_version, Config.version), versionStyleLeft);
        if (Config.targetVersion == "") return;
        gui.Label(rectTargetVersion, Format(GameTips.Target_Version, Config.targetVersion), versionStyleRight);
    }

    static string Format(string label, string version) => CustomDebug.SafeFormat(label, version, Config.pkgVersionCode);
}
