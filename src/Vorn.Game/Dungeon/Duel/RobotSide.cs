using System.Numerics;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>The fighters that the client creates for one side of a robot duel. The local player is not among them.</summary>
sealed class RobotSide
{
    readonly List<AvatarData> avatars = [];
    readonly List<(Actor Actor, long Power)> fighters = [];

    /// <summary>In creation order.</summary>
    public IReadOnlyList<(Actor Actor, long Power)> Fighters => fighters;

    public IEnumerable<Actor> Actors => fighters.Select(static fighter => fighter.Actor);

    /// <summary>Also true for a side without fighters.</summary>
    public bool IsDefeated => fighters.TrueForAll(static fighter => fighter.Actor.ActData.HP == 0);

    public void Add(AvatarData avatar) => avatars.Add(avatar);

    /// <summary>Creates a fighter from the next avatar, or from the first one when all have been used.</summary>
    public void CreateFighter(Vector3 pos, float angle, int camp)
    {
        if (avatars.Count == 0)
        {
            CustomDebug.LogError($"The duel's position {pos} stays empty: the scripts have given no fighter for camp {camp}.");
            return;
        }
        var avatar = avatars[fighters.Count < avatars.Count ? fighters.Count : 0];
        var properties = avatar.GetPActor(camp);
        var actor = ActorManager.Instance.CreatePlayerHero(ActorUIDCreator.GetClientRobotActorID(), properties, pos, angle);
        fighters.Add((actor, avatar.ce));
        PActorPropSetDealer.OnRecycle(properties);
    }

    /// <returns>Null if the actor doesn't fight on this side.</returns>
    public long? PowerOf(uint uid)
    {
        foreach (var (actor, power) in fighters)
        {
            if (actor.GUID == uid) return power;
        }
        return null;
    }

    /// <summary>Keeps the avatars.</summary>
    public void DestroyFighters()
    {
        foreach (var (actor, _) in fighters) ActorManager.Instance.DestroyActor(actor);
        fighters.Clear();
    }

    /// <summary>Keeps the fighters created from them.</summary>
    public void ForgetAvatars() => avatars.Clear();

    public void Clear()
    {
        avatars.Clear();
        fighters.Clear();
    }
}
