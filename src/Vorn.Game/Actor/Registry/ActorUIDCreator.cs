namespace Vorn.Core;

/// <summary>
/// Hands out uids for the actors that the client creates itself. Each kind has a block of 500. Uids that are in use are skipped,
/// because creating an actor under one of them would return an unrelated actor.
/// </summary>
public static class ActorUIDCreator
{
    public const uint NPCIDRange = 10000, FollowerIDRange = 10500, PetIDRange = 11000, MountIDRange = 11500, WingIDRange = 12000;
    public const uint StoryActorIDRange = 12500, CountDownActorIDRange = 13000, ClientRobotActorIDRange = 13500;
    public const uint EscortActorIDRange = 14000, StoneIDRange = 14500, BabyIDRange = 15000, SceneAIIDRange = 15500;
    public const uint DragonIDRange = 16000;

    const uint BlockSize = 500;

    /// <summary>Null before the first story actor.</summary>
    internal static uint? LastStoryActorID => LastUids.TryGetValue(StoryActorIDRange, out var uid) ? uid : null;

    /// <summary>The uid last handed out, by the start of its block.</summary>
    static Dictionary<uint, uint> LastUids => Shared.Of<Counters>().LastUids;

    public static uint GetNPCID() => Next(NPCIDRange);

    public static uint GetFollowerID() => Next(FollowerIDRange);

    /// <summary>For both kinds of pet.</summary>
    public static uint GetPetID() => Next(PetIDRange);

    public static uint GetMountID() => Next(MountIDRange);

    public static uint GetWingID() => Next(WingIDRange);

    public static uint GetStoryActorID() => Next(StoryActorIDRange);

    public static uint GetCountDownActorID() => Next(CountDownActorIDRange);

    public static uint GetClientRobotActorID() => Next(ClientRobotActorIDRange);

    public static uint GetEscortID() => Next(EscortActorIDRange);

    public static uint GetStoneID() => Next(StoneIDRange, wraps: false);

    public static uint GetBabyID() => Next(BabyIDRange, wraps: false);

    public static uint GetSceneAIID() => Next(SceneAIIDRange);

    public static uint GetDragonID() => Next(DragonIDRange, wraps: false);

    static uint Next(uint start, bool wraps = true)
    {
        var uid = LastUids.GetValueOrDefault(start, start - 1);
        for (var tries = 0; tries < BlockSize; tries++)
        {
            if (++uid == start + BlockSize && wraps) uid = start;
            if (ActorManager.Instance.GetActorByUID(uid) is null) break;
        }
        return LastUids[start] = uid;
    }

    sealed class Counters
    {
        public readonly Dictionary<uint, uint> LastUids = [];
    }
}
