using static System.FormattableString;

namespace Vorn.Core;

/// <summary>The texts that target selection posts to the scripts. Fields are separated by "|".</summary>
static class TargetReports
{
    /// <summary>Returns null for an actor whose click is not reported.</summary>
    public static string? Click(ITargetWorld world, Actor actor)
    {
        var data = actor.ActData;
        var kind = (int)data.ActorType;
        return data.ActorType switch
        {
            EActorType.OnLinePlayer when world.Player is { } player && player.GUID != actor.GUID => Invariant(
                $"{kind}|{actor.GUID}|{Flag(data.campID == player.ActData.campID)}|{Flag(world.IsInSafeArea(actor))}"),
            EActorType.Monster when actor.IsBoss() => Invariant($"{kind}|{data.MonsterID}"),
            EActorType.Stone => Invariant($"{kind}|{data.MonsterID}"),
            EActorType.Collection => Invariant($"{kind}|{data.collectID}"),
            _ => null,
        };
    }

    /// <summary>Another player chose the name, so a separator in it is replaced: it could forge the fields after it.</summary>
    public static string BattleLog(bool isAttackList, BattleTargetManager.MaliceTarget entry) =>
        Invariant($"{Flag(isAttackList)}|{entry.nick?.Replace('|', '｜')}|{entry.endTime}|{entry.playerId}");

    static int Flag(bool value) => value ? 1 : 0;
}
