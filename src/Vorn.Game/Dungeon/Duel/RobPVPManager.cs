using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>
/// Stages a duel between copies of players, which <see cref="RobotAIAgent"/>s fight out on the client. The winner is fixed
/// beforehand, and its side gets more hit points. See README.md in this folder.
/// </summary>
public sealed class RobPVPManager
{
    const int PartnerCamp = 1;
    const int HitPointsPerPowerRow = 28009, WinnerBonusPercentRow = 28010;

    /// <summary>The hit point array has room for at least this many fighters.</summary>
    const int MinReportedFighters = 4;

    readonly RobotSide targets = new(), partners = new();
    float hpPerPower, winnerHpFactor;
    bool isWin, isRunning;

    /// <summary>Fighters have been created from the current data, so further data belongs to the next duel.</summary>
    bool isDataUsed;

    public static RobPVPManager Instance => Shared.Of<RobPVPManager>();

    /// <summary>The local player's combat power.</summary>
    public long MyCe { get; private set; }

    static Actor? Player => ActorManager.Instance.Player;

    /// <summary>The local player, then the partners.</summary>
    IEnumerable<Actor> OwnSide => Player is { } player ? partners.Actors.Prepend(player) : partners.Actors;

    /// <summary>Call it once the tables have loaded.</summary>
    public void Init()
    {
        Destroy();
        isRunning = false;
        hpPerPower = ConstText.Float(HitPointsPerPowerRow) ?? 0;
        winnerHpFactor = 1 + ((ConstText.Float(WinnerBonusPercentRow) ?? 0) * 0.01f);
    }

    public void Destroy()
    {
        targets.Clear();
        partners.Clear();
        isDataUsed = false;
    }

    /// <summary>Adds one opponent.</summary>
    /// <param name="avatarInfo">Its look: the fields of <see cref="AvatarData"/> in order, with or without the sex.</param>
    /// <param name="intArray">Its combat power, the player's, and 1 if the player wins.</param>
    /// <param name="strArray">Its name.</param>
    public void SetCurrentRobInfo(int[]? avatarInfo, long[]? intArray, string?[]? strArray)
    {
        if (avatarInfo is not { Length: >= AvatarData.LookLength - 1 }) return;
        if (!IsComplete(intArray ??= [], 3, strArray ??= [], 1)) return;
        ForgetUsedData();
        targets.Add(AvatarData.From(avatarInfo, intArray[0], strArray[0]));
        MyCe = intArray[1];
        isWin = intArray[2] == 1;
    }

    /// <summary>Adds opponents and partners.</summary>
    /// <param name="avatarInfo">The opponents' looks, eight values each.</param>
    /// <param name="partnerAvatarInfo">The partners' looks.</param>
    /// <param name="intArray">The player's combat power, 1 if the player wins, then the partners' and opponents' powers.</param>
    /// <param name="strArray">The partners' names, then the opponents'.</param>
    public void SetCurrentRobInfo2(int[]? avatarInfo, int[]? partnerAvatarInfo, long[]? intArray, string?[]? strArray)
    {
        var looks = Looks(partnerAvatarInfo, partners).Concat(Looks(avatarInfo, targets)).ToList();
        if (!IsComplete(intArray ??= [], looks.Count + 2, strArray ??= [], looks.Count)) return;
        ForgetUsedData();
        foreach (var (i, (side, look)) in looks.Index()) side.Add(AvatarData.From(look, intArray[i + 2], strArray[i]));
        MyCe = intArray[0];
        isWin = intArray[1] == 1;

        static IEnumerable<(RobotSide, int[])> Looks(int[]? values, RobotSide side) => (values ?? [])
            .Chunk(AvatarData.LookLength).Where(static look => look.Length == AvatarData.LookLength).Select(look => (side, look));
    }

    /// <param name="camp">1 for a partner, anything else for an opponent.</param>
    public void CreateTargetActor(Vector3 pos, float angle, int camp)
    {
        (camp == PartnerCamp ? partners : targets).CreateFighter(pos, angle, camp);
        isDataUsed = true;
    }

    /// <summary>Gives every fighter its hit points. The robots attack as soon as their models are built.</summary>
    public void StartFight()
    {
        if (Player is { } player) SetHitPoints(player, MyCe, isWin);
        foreach (var (actor, power) in partners.Fighters) SetHitPoints(actor, power, isWin);
        foreach (var (actor, power) in targets.Fighters) SetHitPoints(actor, power, !isWin);
        isRunning = true;
    }

    /// <summary>Also forgets the fighters' data.</summary>
    public void DestroyTargetActor()
    {
        DestroyFighters();
        Destroy();
    }

    /// <returns>The combat power of an opponent or a partner; 1 for any other actor.</returns>
    public long GetTargetCe(uint uid) => targets.PowerOf(uid) ?? partners.PowerOf(uid) ?? 1;

    /// <summary>Plays a fighter's death, and ends the fight if that was the last one of its side.</summary>
    public void OnHPReachZero(Actor? actor)
    {
        StopRobot(actor);
        if (actor is { ActData.HP: 0 })
        {
            PlayDeath(actor);
            PlayDeath(actor.follower);
        }
        var isOwnSideDefeated = partners.IsDefeated && Player is not { ActData.HP: > 0 };
        if (!targets.IsDefeated && !isOwnSideDefeated) return;
        foreach (var winner in targets.IsDefeated ? OwnSide : targets.Actors) StopRobot(winner);
        if (!isRunning) return;
        isRunning = false;
        NotificationManager.Instance.PostCommand(NoticeCommand.ROB_PVP_END);
    }

    /// <summary>Ends the fight early with its fixed outcome. No command is posted.</summary>
    public void SetLoserDie()
    {
        foreach (var loser in isWin ? targets.Actors : OwnSide)
        {
            loser.ActData.HP = 0;
            PlayDeath(loser);
        }
        // A robot keeps its target for as long as the model exists, so the winners would go on striking the dead.
        foreach (var winner in isWin ? OwnSide : targets.Actors) StopRobot(winner);
    }

    /// <summary>Returns pairs of hit points and their maximum: the player's, each partner's, then each opponent's.</summary>
    public ulong[] GetBothSideHPAndHpMax()
    {
        var values = new ulong[2 * Math.Max(1 + partners.Fighters.Count + targets.Fighters.Count, MinReportedFighters)];
        // Before the fighters exist, the first two bars are full.
        values.AsSpan(0, 4).Fill(1);
        if (Player is { } player) Report(0, player);
        for (var i = 0; i < partners.Fighters.Count; i++) Report(1 + i, partners.Fighters[i].Actor);
        for (var i = 0; i < targets.Fighters.Count; i++) Report(1 + partners.Fighters.Count + i, targets.Fighters[i].Actor);
        return values;

        void Report(int slot, Actor actor)
        {
            values[2 * slot] = actor.ActData.HP;
            values[(2 * slot) + 1] = actor.ActData.MaxHP;
        }
    }

    /// <summary>Keeps the fighters' data, so that they can be created again.</summary>
    internal void DestroyFighters()
    {
        targets.DestroyFighters();
        partners.DestroyFighters();
        isRunning = false;
    }

    static bool IsComplete(long[] numbers, int numberCount, string?[] names, int nameCount)
    {
        if (numbers.Length >= numberCount && names.Length >= nameCount) return true;
        CustomDebug.LogError(
            $"Ignored a duel's data: it has {numbers.Length} of {numberCount} numbers and {names.Length} of {nameCount} names.");
        return false;
    }

    static void StopRobot(Actor? actor) => (actor?.aiAgent as RobotAIAgent)?.Stop();

    static void PlayDeath(Actor? actor) => actor?.ActStateControl?.DieCommand(new DieMotionCommand(0) { pos = actor.Pos });

    /// <summary>A second duel on the same map comes without the map's exit, which otherwise clears the data.</summary>
    void ForgetUsedData()
    {
        if (!isDataUsed) return;
        targets.ForgetAvatars();
        partners.ForgetAvatars();
        isDataUsed = false;
    }

    void SetHitPoints(Actor actor, long power, bool wins)
    {
        var hitPoints = (ulong)((wins ? winnerHpFactor : 1) * (hpPerPower * power));
        actor.ActData.SetFighterProp(new PFighterProp { hpmax = hitPoints, hp = hitPoints });
    }
}
