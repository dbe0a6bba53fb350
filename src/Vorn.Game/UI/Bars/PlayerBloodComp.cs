/*
 * Shows the health, shield, guard and identity of one target at a time. Show stores the target
 * even while the panel is loading, and CompLoaded shows it once the views are found. RefreshAll
 * writes the name, level and portrait and then calls Update, which follows the changing values for
 * as long as there is a target. Hide clears the target, which also stops the updates. OnDestroy
 * removes the bus handlers and the panel, so the object must not be used after it.
 */
using System.Globalization;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using ETargetType = Vorn.Core.BattleTargetManager.ETargetType;

namespace Vorn.UI;

/// <summary>The bar of the player or statue being fought, with thin bars for the shield and the guard below it.</summary>
public sealed class PlayerBloodComp
{
    const string compName = "main_player_blood_bar";
    /// <summary>
    /// The panel's button and its plate share this touch level, and both must keep the same one to
    /// receive the same tap.
    /// </summary>
    const int TouchLevel = 159, StatuePointsText = 126022, LevelBadgeImage = 81049, PeakLevelBadgeImage = 81050;

    static readonly Color MaliceNameColor = new(1, 0.7254f, 0.45f);
    static readonly BarColors shieldColor = new(new Color(0.8f, 0.4431f, 0.0588f));
    static readonly BarColors guardColor = new(new Color(0.1843f, 0.4352f, 0.7176f));

    static readonly BarColors EnemyColors =
        new(new Color(0.7725f, 0, 0.0823f), new Color(0.4941f, 0, 0), new Color(1, 0.0784f, 0.0784f));

    static readonly BarColors FriendColors =
        new(new Color(0, 0.1764f, 0.047f), new Color(0, 0.6549f, 0.1686f), new Color(0.1333f, 1, 0.1372f));

    readonly BusHandlers busHandlers;
    UICompInstance bloodComp;
    TextView? hpText, nameText;
    ImageView? hpImage;

    // The shield has two rows: below the guard, and in the guard's position for a target without one.
    Gauge guard, shieldBelowGuard, shieldAlone;

    // Null while the bar is hidden.
    Actor? target;

    // What the health text shows, so that it is formatted only when it changes.
    (ulong Hp, ulong MaxHp, int StonePoint)? shownHealth;

    public PlayerBloodComp()
    {
        bloodComp = UICompInstanceManager.Instance.RequestRes(compName, CompLoaded, needSelfCanvas: true);
        busHandlers = new BusHandlers { Commands = [(NoticeCommand.DUP_OVER, OnReceiveClose)] };
        busHandlers.Register();
    }

    /// <summary>
    /// A null target is ignored, which CompLoaded relies on when nothing is to be shown yet.
    /// </summary>
    public void Show(Actor? target)
    {
        if (target == null) return;
        this.target = target;
        if (!bloodComp.IsLoaded) return;
        bloodComp.Show();
        RefreshAll();
    }

    /// <summary>
    /// Clearing the target also cancels a Show that is still waiting for the panel, because
    /// CompLoaded then finds null.
    /// </summary>
    public void Hide()
    {
        bloodComp.Hide();
        target = null;
    }

    public void Update()
    {
        // Hide sets the target to null, so the next line returns for a destroyed actor.
        if (target is { IsDestroy: true }) Hide();
        if (target is not { ActData: var data }) return;
        RefreshHp(target);
        guard.Refresh(guardColor, data.guard, data.guardMax);
        // A maximum of 0 hides a row, so at most one shield row is visible. With a guardMax of 500
        // and a shieldMax of 200, this row gets 200 and the other 0; with a guardMax of 0 it is
        // the other way round.
        shieldBelowGuard.Refresh(shieldColor, data.shield, data.guardMax > 0 ? data.shieldMax : 0);
        shieldAlone.Refresh(shieldColor, data.shield, data.guardMax > 0 ? 0 : data.shieldMax);
    }

    public void OnDestroy()
    {
        busHandlers.Remove();
        UICompInstanceManager.Instance.DestroyUIPanel(bloodComp);
    }

    internal void RefreshAll()
    {
        if (target is not { ActData: var data } || !bloodComp.IsLoaded) return;
        // Null equals no health value, so the text is written again even if the health has not
        // changed.
        shownHealth = null;
        RefreshIdentity(data);
        Update();
    }

    /// <summary>
    /// Decides only the colour of the bar. Malice counts under peace and force, but not under
    /// defense or invade, where the target search alone decides. Under other policies everyone is
    /// an enemy.
    /// </summary>
    static bool IsEnemy(BattleTargetManager targets, Actor actor, bool isMalicious) => targets.AttackPolicy switch
    {
        EAttackPolicy.peace => isMalicious,
        EAttackPolicy.force => isMalicious
            || targets.InFindTarget(ETargetType.DifGuildAndTeam, actor) || targets.InFindTarget(ETargetType.RedName, actor),
        EAttackPolicy.defense or EAttackPolicy.invade => targets.InFindTarget(ETargetType.DifGuildAndTeam, actor),
        _ => true,
    };

    /// <summary>
    /// A chosen portrait 3 with sex 1 gives profile 31. Without one, the id starts from TypeID: sex
    /// 1 adds nothing, and sex 2 adds 4.
    /// </summary>
    static uint PortraitOf(ActorData data) => data.headPortrait >= 1
        ? ProfileTable.GetProfileUIntByID((data.headPortrait * 10) + data.sex, "picture")
        : ProfileTable.GetProfileHeadUIntByID(data.TypeID + (data.sex * 4) - 4, "picture");

    void OnReceiveClose(string command) => Hide();

    /// <summary>
    /// A tap on a statue does nothing. The command carries no id, and the scripts can find the
    /// player in BloodUIManager.playerActorData.
    /// </summary>
    void OnRelease(string id, Vector2 position)
    {
        if (target?.ActData is OnLinePlayerData) NotificationManager.Instance.PostCommand(NoticeCommand.BLOOD_PLAYER_ID);
    }

    void CompLoaded(string name, UICompInstance panel, int? asElemIndex)
    {
        bloodComp = panel;
        hpText = panel.GetTextViewByID("hptext");
        nameText = panel.GetTextViewByID("targetname");
        hpImage = panel.GetImageViewByID("targethp");
        // Until these are found, the gauges hold null views and refreshing them has no effect, so
        // Update may run before the panel has loaded.
        guard = Gauge.Find(panel, "shield", "shield_img");
        shieldBelowGuard = Gauge.Find(panel, "shield2", "shield_img2");
        shieldAlone = Gauge.Find(panel, "shield3", "shield_img3");
        hpText?.SetAlignment(TextAnchor.MiddleCenter);
        panel.RegistButtonTrigger("clickbtn", TouchLevel, null, OnRelease: OnRelease);
        // Without a touch area, taps on the bar would walk the player to the ground behind it. The bar overlaps the button, and
        // both take a tap because they are on the same level.
        if (panel.GetElement("plate") != null) panel.RegistButtonTrigger2("plate", $"{compName}|plate", TouchLevel, null);
        // Shows a target that was set while the panel was loading.
        Show(target);
    }

    void RefreshHp(Actor actor)
    {
        // Null until the panel has loaded, while Update may already run.
        if (hpText == null) return;
        var (data, targets) = (actor.ActData, BattleTargetManager.Instance);
        var isMalicious = targets.ActorInMalice(actor);
        nameText?.SetTextColor(isMalicious ? MaliceNameColor : Color.White);
        (IsEnemy(targets, actor, isMalicious) ? EnemyColors : FriendColors).Fill(hpImage, data.HP, data.MaxHP);

        var health = (data.HP, data.MaxHP, data.StonePoint);
        // The colours and the fill above are set in each call, since the bar ignores them until
        // its material has loaded; only the text is skipped.
        if (health == shownHealth) return;
        shownHealth = health;
        // A statue shows its points in place of "%s" in the table's text, and a player shows
        // current and maximum health, such as "300/1200".
        hpText.SetText(data.ActorType == EActorType.Stone
            ? TextTable.GetTextByID(StatuePointsText)?.Replace("%s", data.StonePoint.ToString(CultureInfo.InvariantCulture))
            : string.Create(CultureInfo.InvariantCulture, $"{data.HP}/{data.MaxHP}"));
    }

    /// <summary>
    /// Called only from RefreshAll, as these values are not followed in each update.
    /// </summary>
    void RefreshIdentity(ActorData data)
    {
        nameText?.SetText(TextTool.WithoutMarkup(data.NickName));
        // If the table gives a decrease of 400, level 410 is shown as 10.
        var level = data.Level - PeakLvlTable.GetPeakDecreaseLvl(data.Level);
        bloodComp.SetTextByID("targetlvl", level.ToString(CultureInfo.InvariantCulture));
        bloodComp.SetImageSpriteByID("icon_img", (int)PortraitOf(data));
        // A level counts as peak if the table has an icon name for it; this selects the badge and
        // shows the peak image.
        var isPeak = PeakLvlTable.GetPeakLvlIcon(data.Level).Length > 0;
        bloodComp.SetImageSpriteByID("lvl_bg", isPeak ? PeakLevelBadgeImage : LevelBadgeImage);
        bloodComp.SetIDActive("peak_img", isPeak);
    }

    /// <summary>A thin bar in a row that is hidden while the bar has no maximum.</summary>
    readonly record struct Gauge(UIComponent? Row, ImageView? Bar)
    {
        public static Gauge Find(UICompInstance panel, string row, string bar) =>
            new(panel.GetViewByID(row), panel.GetImageViewByID(bar));

        public void Refresh(BarColors colors, long value, long max)
        {
            // Returning here leaves the bar's old fill in the hidden row; the next positive
            // maximum shows the row and sets the fill again.
            if (max <= 0)
            {
                Row?.Hide();
                return;
            }
            Row?.Show();
            colors.Fill(Bar, value, max);
        }
    }
}
