using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>A player's overhead: the name, with guild, server and badges stacked above it.</summary>
public sealed class ActorOverHeadComp : HUDUIComp
{
    /// <summary>How far a cut-scene moves the names of its two actors apart, in metres each.</summary>
    const float StoryNameShift = 0.5f;

    /// <summary>How far wings carry the model above the actor's position, in metres.</summary>
    const float HoverHeight = 0.45f;

    readonly BusHandlers busHandlers;
    readonly PinnedPosition pinnedPosition = new();

    // Null until the panel has loaded.
    Parts? parts;

    public ActorOverHeadComp() : base("playerhud")
    {
        busHandlers = new BusHandlers
        {
            Messages =
            [
                (ENotificationInfo.UpdateIfShowHonor, ShowData),
                (ENotificationInfo.UpdateIfShowAssist, ShowData),
                (ENotificationInfo.UpdateBuff, ShowData),
                (ENotificationInfo.AddBuff, ShowData),
                (ENotificationInfo.TotemOccpuantStateChange, UpdateTotemOccpuantHoner),
                (ENotificationInfo.UpdateCastBuff, ShowCastBuff),
            ],
        };
        busHandlers.Register();
    }

    /// <summary>The lines from the bottom up.</summary>
    public enum LineType
    {
        offline,
        playerhudgrid,
        peak_img,
        guild,
        server,
        honor,
        honor_txt,
        drop_2,
        drop_3,
        buff_img,
        buff_txt,
        energy,
        svip_txt,
        svip_img,
        MAX,
    }

    /// <summary>Maps the camps 1 to 3 to the indices 0 to 2, and any other camp to the nearest of them.</summary>
    public static int GetCampIndex(int campID) => Math.Clamp(campID, 1, 3) - 1;

    public override void ResetShow(Actor actor)
    {
        base.ResetShow(actor);
        Refresh();
    }

    public override void ResetHeadContent()
    {
        if (actor != null) parts?.Name.SetBaseName(actor, nickname);
    }

    public override void OnLateProcess()
    {
        if (parts == null) return;
        if (!actor.IsAlive())
        {
            hudComp?.Hide();
            return;
        }
        parts.Name.Update(actor, nickname);
        if (actor.ActData.IsPlayer)
        {
            pinnedPosition.Update(CamManager.Instance.GetCurrentCamType(), actor.IsOnRider && actor.IsFlyRider);
            if (parts.Lines.IsShown(LineType.svip_txt) && VipTitle.HasExpired(actor)) SetPair(LineType.svip_txt, false);
        }
        Follow();
    }

    /// <summary>Called every frame in place of <see cref="OnLateProcess"/>, for an actor in a cut-scene.</summary>
    /// <param name="main">0 moves the name to the left of the actor, any other value to the right.</param>
    public void OnStroyLateProcess(int storyID, int main) // sic
    {
        if (actor == null || parts == null) return;
        parts.Name.Update(actor, nickname);
        parts.Lines.SetPos(Project(GetActorPos(actor, main)));
    }

    /// <summary>Refreshes the overhead, whichever actor the message is about.</summary>
    public void ShowData(int id, object? obj) => Refresh();

    /// <param name="content">An actor's uid.</param>
    public void UpdateTotemOccpuantHoner(int messageID, object? content) => ShowCastBuff(messageID, content); // sic

    /// <param name="obj">An actor's uid.</param>
    public void ShowCastBuff(int id, object? obj)
    {
        if (obj is uint uid && uid == actor?.GUID) Refresh();
    }

    public void UpdateBuffInfo(int messageID, object? content)
    {
        if (isShow && actor != null && parts != null) SetPair(LineType.buff_img, parts.Badges.ShowBuff(actor));
    }

    /// <summary>Returns whether the panel is loaded and has the name grid.</summary>
    public bool SetGrid() => hudComp?.GetElement(OverheadLines.IdOf(LineType.playerhudgrid)) != null;

    public void SetLineState(LineType type, bool show) => parts?.Lines.SetShown(type, show);

    internal override void Follow()
    {
        if (actor == null || parts == null) return;
        var head = actor.Pos + (Vector3.UnitY * (LiftOf(actor) + actor.ActData.Height));
        parts.Lines.SetPos(actor.ActData.IsPlayer ? pinnedPosition.Project(head) : Project(head));
    }

    private protected override void FindElements(UICompInstance panel)
    {
        var lines = new OverheadLines(panel);
        parts = new Parts(lines, new NameLine(panel, lines), new PlayerBadges(panel));
    }

    private protected override void SetData(UICompInstance panel, Actor owner)
    {
        if (parts is not var (_, name, badges)) return;
        if (!owner.IsAlive())
        {
            panel.Hide();
            return;
        }
        panel.Show();
        var data = owner.ActData;
        SetLineState(LineType.offline, data.hangup == 1);
        SetLineState(LineType.playerhudgrid, true);
        SetTextLine(LineType.guild, AffiliationLines.Guild(data.guildName, data.guildJob));
        SetTextLine(LineType.server, AffiliationLines.Server(data));
        SetPair(LineType.honor, badges.SetHonor(owner));
        SetPair(LineType.drop_2, badges.ShowDropBelong(data));
        SetPair(LineType.buff_img, badges.ShowBuff(owner));
        SetLineState(LineType.energy, badges.SetEnergyImg(data));
        SetPair(LineType.svip_txt, badges.SetVipTitle(owner));
        name.SetBaseName(owner, nickname);
        pinnedPosition.Unpin();
    }

    private protected override void Release()
    {
        busHandlers.Remove();
        parts?.Badges.StopEffectHonor();
        parts = null;
        base.Release();
    }

    /// <summary>A morph needs no lift: the record has the height of the morph's model.</summary>
    static float LiftOf(Actor actor) => actor switch
    {
        { IsOnRider: true } => actor.IsFlyRider ? Config.flyRiderHeight : Config.riderHeight,
        { propOnAct.IsWingCreate: true } => HoverHeight,
        _ => 0,
    };

    static Vector3 GetActorPos(Actor player, int main) => player.Pos + new Vector3(
        main != 0 ? StoryNameShift : -StoryNameShift, (player.IsOnRider ? Config.riderHeight : 0) + player.ActData.Height, 0);

    /// <param name="text">Null hides the line.</param>
    void SetTextLine(LineType line, string? text)
    {
        hudComp?.SetTextByID(OverheadLines.IdOf(line), text ?? "");
        SetLineState(line, text != null);
    }

    /// <summary>Shows or hides a badge, whose image and text are two consecutive lines.</summary>
    void SetPair(LineType first, bool show)
    {
        SetLineState(first, show);
        SetLineState(first + 1, show);
    }

    sealed record Parts(OverheadLines Lines, NameLine Name, PlayerBadges Badges);
}
