using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The name grid of a player's overhead: title, name and peak-level icon side by side, centred as a whole.</summary>
sealed class NameLine(UICompInstance panel, OverheadLines lines)
{
    /// <summary>The minimum width of a title, in reference pixels.</summary>
    const float defaultTitleWidth = 58;

    const string RedNameColor = "#FF4141", OwnColor = "#49FF70FF", HostileColor = "#ffb973", PlainColor = "#FFFFFFFF";

    // Constants and texts of the three-camp dungeon; the camps' ids are consecutive.
    const int FirstCampColorConstant = 50104, CampDungeonConstant = 50107, FirstCampTextId = 5047101;

    const int BriefServerNameConstant = 88703;

    static readonly LuaConfigTable serverNames = new(37);

    readonly UIComponent? grid = panel.GetElement("playerhudgrid"), peakIcon = panel.GetElement("peak_img");
    readonly TextView? nameText = panel.GetTextViewByID("playerhudtext"), titleText = panel.GetTextViewByID("title_text");

    // The actor data that the line was last built from.
    int isRedNameState = -1, lastLevel;
    string? lastTitleName;

    bool haveSetNameSize;

    static bool IsShowBriefServerName => ConstTable.GetContentByID(BriefServerNameConstant) == "1";

    static bool IsInCampDungeon => ConstText.Int(CampDungeonConstant) == LevelManager.Instance.CurrentDupID;

    public void SetBaseName(Actor actor, string nickname)
    {
        var data = actor.ActData;
        isRedNameState = data.showRedname;
        lastLevel = data.Level;
        lastTitleName = data.titleName;

        var prefix = IsShowBriefServerName ? GetBriefServerName(data.serverId) : "";
        var camp = ActorOverHeadComp.GetCampIndex(data.campID);
        var suffix = IsInCampDungeon ? $" ({TextTable.GetTextByID(FirstCampTextId + camp)})" : "";
        nameText?.SetText($"<color={GetTitleColor(actor, camp)}>{prefix}{TextTool.WithoutMarkup(nickname)}{suffix}</color>");
        SetTitle(data);
        lines.SetShown(ActorOverHeadComp.LineType.peak_img, PeakLvlTable.GetPeakLvlIcon(data.Level).Length > 0);
        SetNameSize();
    }

    /// <summary>Call every frame, to pick up the changes that no notice reports.</summary>
    public void Update(Actor actor, string nickname)
    {
        var data = actor.ActData;
        if (data.showRedname != isRedNameState || data.titleName != lastTitleName || data.Level != lastLevel)
        {
            SetBaseName(actor, nickname);
        }
        if (!haveSetNameSize) SetNameSize();
    }

    static string GetBriefServerName(int serverId) => serverNames.Text(serverId, "name");

    static string GetTitleColor(Actor actor, int campIndex)
    {
        if (actor.ActData.showRedname == 1) return RedNameColor;
        if (StoryManager.Instance.IsPlaying()) return actor.IsInMarryStory ? OwnColor : PlainColor;
        if (IsInCampDungeon) return ConstTable.GetContentByID(FirstCampColorConstant + campIndex) ?? PlainColor;
        if (actor.IsUnderPlayControl) return OwnColor;
        return BattleTargetManager.Instance.ActorInMalice(actor) ? HostileColor : PlainColor;
    }

    void SetTitle(ActorData data)
    {
        if (titleText == null) return;
        if (data.titleID == 0 || string.IsNullOrEmpty(data.titleName))
        {
            titleText.Hide();
            return;
        }
        titleText.Show();
        StyledText.Set(titleText, Cell("title"), Cell("textSize"), Cell("textConfig"));

        uint Cell(string field) => TitleTable.GetTitleDataUIntByID(data.titleID, field);
    }

    void SetNameSize()
    {
        // A text measures 0 until its font has loaded; the next frame tries again.
        var nameWidth = MathF.Ceiling(nameText?.GetTextPreferWidth() ?? 0);
        haveSetNameSize = nameWidth > 0 || nameText == null;
        var titleWidth = 0f;
        if (titleText is { IsElemShowing: true })
        {
            titleWidth = MathF.Ceiling(Math.Max(defaultTitleWidth * UIRoot.ScaleFactorBaseOn720, titleText.GetTextPreferWidth()));
            SetWidth(titleText, titleWidth);
        }
        SetWidth(nameText, nameWidth);
        nameText?.SetPosition(titleWidth, 0, adaptResolution: false, directly: true);
        var peakWidth = 0f;
        if (peakIcon is { IsElemShowing: true })
        {
            peakWidth = peakIcon.GetSize().X;
            peakIcon.SetPosition(Vector3.Zero, adaptResolution: false, directly: true);
        }
        // An even width keeps the left edge of the centred grid on a whole pixel.
        SetWidth(grid, 2 * MathF.Ceiling((titleWidth + nameWidth + peakWidth) / 2));

        static void SetWidth(UIComponent? element, float width) => element?.SetSize(element.GetSize() with { X = width });
    }
}
