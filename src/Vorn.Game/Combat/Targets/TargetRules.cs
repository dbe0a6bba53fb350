using System.Collections.Immutable;
using static Vorn.Core.BattleTargetManager;
using static Vorn.Core.BattleTargetManager.ETargetType;

namespace Vorn.Core;

/// <summary>The attack policy: sorts actors into target classes, and decides which are attacked in what order.</summary>
sealed class TargetRules(ITargetWorld world, MaliceLists malice)
{
    /// <summary>The invasion side that is opposed to every other side.</summary>
    const int Invaders = 2;

    const int Defenders = 1;

    /// <summary>Results of <see cref="CompareGroups"/>.</summary>
    const int Same = 1, Different = 0, NoGroup = -1;

    /// <summary>Indexed by <see cref="EAttackPolicy"/>.</summary>
    static readonly ImmutableArray<ImmutableArray<ETargetType>> orders =
    [
        [],
        [RedName, Boss, Monster], // peace
        [RedName, DifGuildAndTeam, Boss, Monster], // force
        [RedName, DifGuildAndTeam, Boss, SameGuildOrTeam, Monster], // all
        [DefenseTarget, Boss, Monster], // defense
        [InvadeTarget, Boss, Monster], // invade
    ];

    public EAttackPolicy Policy { get; set; }

    /// <summary>The classes that the policy attacks, highest priority first.</summary>
    public ReadOnlySpan<ETargetType> BuiltInOrder => (int)Policy < orders.Length ? orders[(int)Policy].AsSpan() : default;

    /// <summary>Players on the defence malice list are targets besides the policy's classes.</summary>
    public bool StrikesBack => Policy is EAttackPolicy.peace or EAttackPolicy.force;

    public bool CanSelectRedName => Policy != EAttackPolicy.peace || !world.IsPeacefulMap;

    /// <summary>Compares two camp, guild or team ids: 1 for the same group, 0 for different ones, -1 if both are 0.</summary>
    public static int CompareGroups(long a, long b) => a != b ? Different : a == 0 ? NoGroup : Same;

    public static bool IsSameInvasionSide(int a, int b) => a == b || (a != Invaders && b != Invaders);

    public bool IsRedName(Actor actor) => actor.ActData.showRedname == 1 && world.IsOutdoor && !world.IsInSafeArea(actor);

    /// <summary>Returns the class of the target as the reference actor sees it.</summary>
    public ETargetType Classify(Actor target, Actor reference)
    {
        var (theirs, ours) = (target.ActData, reference.ActData);
        var camps = CompareGroups(theirs.campID, ours.campID);
        if (camps == Same) return None;
        if (theirs.ActorType == EActorType.Monster) return target.IsBoss() ? Boss : Monster;
        if (!target.IsOnlinePlayer()) return None;

        var isAlly = CompareGroups(theirs.guildID, ours.guildID) == Same || CompareGroups(theirs.teamID, ours.teamID) == Same;
        if (camps == NoGroup && isAlly) return SameGuildOrTeam;
        if (IsRedName(target) && CanSelectRedName) return RedName;
        if (camps == NoGroup) return DifGuildAndTeam;
        return Policy switch
        {
            EAttackPolicy.defense => DefenseTarget,
            EAttackPolicy.invade when theirs.invadeID == ours.invadeID => None,
            EAttackPolicy.invade => (theirs.invadeID, ours.invadeID) is (Invaders, Defenders) ? None : InvadeTarget,
            _ => DifGuildAndTeam,
        };
    }

    /// <summary>Returns whether an actor of this kind can belong to the class.</summary>
    public bool KindFits(ETargetType type, Actor? actor) => (type, actor?.ActData?.ActorType) switch
    {
        (Boss or Monster, EActorType.Monster) =>
            actor!.ActData.campID == 0 || (world.Player is { } player && player.ActData.campID != actor.ActData.campID),
        (SameGuildOrTeam or DifGuildAndTeam or RedName or DefenseTarget, EActorType.OnLinePlayer) => true,
        (DifInvadeSide or InvadeTarget or Ignore, EActorType.OnLinePlayer or EActorType.Monster) => true,
        _ => false,
    };

    /// <summary>Returns whether a search for the class finds the actor. A safe area hides players, but not monsters.</summary>
    public bool IsInClass(ETargetType type, Actor actor, Actor reference) => KindFits(type, actor)
        && (type == Ignore || type == Classify(actor, reference))
        && (type is Boss or Monster || !world.IsInSafeArea(actor));

    /// <summary>Returns whether the player may attack the actor. Distance, life and safe areas play no part.</summary>
    public bool Allows(Actor? actor)
    {
        if (actor?.ActData == null || world.Player is not { } player) return false;
        var type = Classify(actor, player);
        foreach (var attacked in BuiltInOrder)
        {
            if (attacked == type) return true;
        }
        return (StrikesBack && malice.IsAggressor(actor.ActData.PlayerID))
            || (Policy == EAttackPolicy.peace && world.IsQuizMap && actor.IsOnlinePlayer());
    }
}
