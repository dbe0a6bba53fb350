using CusProtobuf;
using static Vorn.Core.BattleTargetManager;

namespace Vorn.Core;

/// <summary>
/// Mirrors the server's two timed lists of hostile players. Players on the defence list have attacked the local player and may
/// be attacked in return; the attack list is only reported.
/// </summary>
/// <param name="onAdded">Called for each new entry, with true for the attack list.</param>
/// <param name="refreshName">Called when a player in range enters or leaves the defence list.</param>
sealed class MaliceLists(ITargetWorld world, Action<bool, MaliceTarget> onAdded, Action<Actor> refreshName)
{
    readonly List<MaliceTarget> defMaliceTargets = [], atkMaliceTargets = [];

    /// <summary>The defence entry last offered as target.</summary>
    MaliceTarget? maliceTarget;

    public void Replace(bool isAttackList, List<MaliceEle> entries)
    {
        var list = ListOf(isAttackList);
        var previous = list.ToArray();
        list.Clear();
        foreach (var entry in entries) Append(isAttackList, entry);
        if (isAttackList) return;
        foreach (var entry in previous)
        {
            if (!IsAggressor(entry.playerId)) RefreshName(entry);
        }
    }

    public void AddOrRenew(bool isAttackList, MaliceEle? entry)
    {
        if (entry == null) return;
        if (Find(ListOf(isAttackList), entry.playerId) is not { } listed)
        {
            Append(isAttackList, entry);
        }
        else
        {
            listed.endTime = entry.endTime;
            listed.nick = entry.nick;
        }
    }

    public void RemoveExpired()
    {
        var now = world.ServerTime / 1000;
        while (TakeExpired(defMaliceTargets, now) is { } entry) RefreshName(entry);
        while (TakeExpired(atkMaliceTargets, now) != null) { }
    }

    /// <summary>Returns whether the player is on the defence list.</summary>
    public bool IsAggressor(long playerId) => Find(defMaliceTargets, playerId) != null;

    /// <summary>Returns the aggressor to offer as target: the previous one while possible, else the first in range.</summary>
    public Actor? GetTarget()
    {
        if (defMaliceTargets.Count == 0) maliceTarget = null;
        if (maliceTarget != null && IsAggressor(maliceTarget.playerId) && ActorOf(maliceTarget) is { } previous) return previous;
        foreach (var entry in defMaliceTargets)
        {
            if (ActorOf(entry) is not { } actor) continue;
            maliceTarget = entry;
            return actor;
        }
        return null;
    }

    /// <summary>Returns null while that player is dead, out of range or in a safe area.</summary>
    public Actor? ActorOf(MaliceTarget entry)
    {
        foreach (var actor in world.Actors)
        {
            if (actor.ActData.PlayerID != entry.playerId || !actor.IsOnlinePlayer()) continue;
            if (world.IsSelectable(actor) && !world.IsInSafeArea(actor)) return actor;
        }
        return null;
    }

    static MaliceTarget? Find(List<MaliceTarget> list, long playerId)
    {
        foreach (var entry in list)
        {
            if (entry.playerId == playerId) return entry;
        }
        return null;
    }

    static MaliceTarget? TakeExpired(List<MaliceTarget> list, long now)
    {
        foreach (var entry in list)
        {
            if (entry.endTime <= now && list.Remove(entry)) return entry;
        }
        return null;
    }

    List<MaliceTarget> ListOf(bool isAttackList) => isAttackList ? atkMaliceTargets : defMaliceTargets;

    void Append(bool isAttackList, MaliceEle source)
    {
        var entry = new MaliceTarget { playerId = source.playerId, endTime = source.endTime, nick = source.nick };
        ListOf(isAttackList).Add(entry);
        onAdded(isAttackList, entry);
        if (!isAttackList) RefreshName(entry);
    }

    /// <summary>Not limited to <see cref="ActorOf"/>: names are also visible beyond the seek radius and in safe areas.</summary>
    void RefreshName(MaliceTarget entry)
    {
        foreach (var actor in world.Actors)
        {
            if (actor.IsOnlinePlayer() && actor.ActData.PlayerID == entry.playerId) refreshName(actor);
        }
    }
}
