using System.Numerics;
using System.Runtime.InteropServices;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Decides whether an actor's model may be built now, and whether a built model may be dropped. It weighs the display settings,
/// the limits of the display level, a companion's owner and the distance to the local player.
/// </summary>
public sealed class ActorCreatePolicy
{
    public bool ShouldShowOthersFollower;

    // The most models of each kind, for display levels 1 to 4. Followers use the pets' limit.
    readonly int[] playerMaxCount = [10, 10, 10, 10];
    readonly int[] petMaxCount = [10, 10, 10, 10];
    readonly int[] dropMaxCount = [10, 10, 20, 30];
    readonly int[] monsterMaxCount = [10, 10, 20, 25];

    readonly ActorCollection actors;
    readonly ViewList viewList;
    int curPlayerCount, curPetCount, curFollowerCount, curDropCount, curMonsCount;
    int playerMaxModelCount = 10;

    internal ActorCreatePolicy(ActorCollection actors, ViewList viewList)
    {
        this.actors = actors;
        this.viewList = viewList;
    }

    /// <summary>Bosses are shown regardless.</summary>
    public bool ShouldShowMonster { get; set; }

    public bool ShouldShowOtherPlayer { get; set; }

    /// <summary>Other players on maps outside any dungeon group.</summary>
    public bool ShouldShowWildPlayer { get; set; }

    public bool ShouldShowOtherBaby { get; set; }

    public bool ShouldShowMyBaby { get; set; }

    public int MaxPlayerCount => AtDisplayLevel(playerMaxCount);

    public int MaxPetCount => AtDisplayLevel(petMaxCount);

    public int MaxDropCount => AtDisplayLevel(dropMaxCount);

    public int MaxMonsCount => AtDisplayLevel(monsterMaxCount);

    static float CreateRadius => Config.createActorDis * Config.outSideMulti;

    static bool IsWildMap => LevelManager.Instance.DupGroup == 0;

    /// <summary>The opponents in a robot duel are shown whatever the setting.</summary>
    bool AreOtherPlayersOff => !ShouldShowOtherPlayer && !LevelManager.Instance.IsRobotDuel;

    /// <summary>Counts the built models.</summary>
    public void StartUpdate()
    {
        curPlayerCount = CountBuilt(EActorType.OnLinePlayer);
        curPetCount = CountBuilt(EActorType.Pet);
        curFollowerCount = CountBuilt(EActorType.Follower);
        curDropCount = CountBuilt(EActorType.Item);
        curMonsCount = CountBuilt(EActorType.Monster);
    }

    /// <param name="arrInt">Limits by display level for players, pets, drops and monsters. A null row keeps its limits.</param>
    public void UpdateActorMaxShowCount(int[]?[]? arrInt)
    {
        int[][] tables = [playerMaxCount, petMaxCount, dropMaxCount, monsterMaxCount];
        foreach (var (table, row) in tables.Zip(arrInt ?? [])) row?.AsSpan(0, Math.Min(row.Length, table.Length)).CopyTo(table);
    }

    public void UpdateActorModelMaxShowCount(int count) => playerMaxModelCount = count;

    public int GetActorModelMaxShowCount() => playerMaxModelCount;

    public bool IsHideModel() => Math.Max(curPlayerCount, viewList.Count) >= playerMaxModelCount;

    public bool IsPlayerCountTooMuch() => Math.Max(curPlayerCount, viewList.Count) >= MaxPlayerCount;

    public bool IsPetCountTooMuch() => curPetCount >= MaxPetCount;

    public bool IsFollowerCountTooMuch() => curFollowerCount >= MaxPetCount;

    public bool IsDropCountTooMuch() => curDropCount >= MaxDropCount;

    public bool IsMonsterCountTooMuch() => curMonsCount >= MaxMonsCount;

    public bool IsUnderCanCreateAera(Actor actor) => DistanceToPlayer(actor) <= CreateRadius; // sic

    /// <summary>Returns whether the actor's whole body is outside the area in which models are built.</summary>
    public bool IsUnderCanDestroyAera(Actor actor) => DistanceToPlayer(actor) - actor.ActData.Radius > CreateRadius;

    public bool ShowShowMons(Actor actor) =>
        actor.ActData is OnLineMonsterData data && (data.IsBoss() || ShouldShowMonster); // sic

    public bool CanCreateEntity(Actor? act) => act?.ActData?.ActorType switch
    {
        EActorType.OnLinePlayer => CanShowOtherPlayers(act, isIgnoreArea: false),
        EActorType.Monster => CanShowMonster(act),
        EActorType.Story => CanShowStoryActor(act),
        EActorType.Npc => CanShowNPCActor(act),
        EActorType.Item => CanShowDrops(act),
        EActorType.Follower => CanShowFollowers(act),
        EActorType.Pet or EActorType.Pet2 => CanShowPets(act),
        EActorType.LoginActor => true,
        EActorType.Mount => CanShowMounts(act),
        EActorType.Wing => CanShowWing(act),
        EActorType.Snare => CanShowSnare(act),
        EActorType.Collection => CanShowCollection(act),
        EActorType.CountDown => CanShowCountDown(act),
        EActorType.Escort => CanShowEscort(act),
        EActorType.Baby => CanShowBaby(act),
        EActorType.Stone => CanShowStoneActor(act),
        EActorType.SceneAI => CanShowSceneAI(act),
        EActorType.Dragon => CanShowDragon(act),
        _ => false,
    };

    /// <summary>A player that is only too far away for a model still belongs in the view list.</summary>
    public bool CanAddOnLinePlayerList(Actor? act) =>
        act?.ActData?.ActorType == EActorType.OnLinePlayer && CanShowOtherPlayers(act, isIgnoreArea: true);

    public bool CanAutoDestroyEntity(Actor? act) => act?.ActData?.ActorType switch
    {
        EActorType.OnLinePlayer => CanDestroyOtherPlayers(act),
        EActorType.Monster => CanDestroyMonster(act),
        EActorType.Story => CanDestroyStoryActor(act),
        EActorType.Npc => CanDestroyNPCActor(act),
        EActorType.Item => CanDestroyDrops(act),
        EActorType.Follower => CanDestroyFollowers(act),
        EActorType.Pet or EActorType.Pet2 => CanDestroyPets(act, act.ActData.ActorType),
        EActorType.Mount => CanDestroyMount(act),
        EActorType.Wing => CanDestroyWing(act),
        EActorType.Snare => CanDestroySnare(act),
        EActorType.Collection => CanDestroyCollection(act),
        EActorType.CountDown => CanDestroyCountDown(act),
        EActorType.Escort => CanDestroyEscort(act),
        EActorType.Baby => CanDestroyBaby(act),
        EActorType.Stone => CanDestroyStoneActor(act),
        EActorType.SceneAI => CanDestroySceneAI(act),
        EActorType.Dragon => CanDestroyDragon(act),
        _ => false,
    };

    public bool CanShowOtherPlayers(Actor actor, bool isIgnoreArea)
    {
        if (actor.IsUnderPlayControl) return actor.NeedDisplay;
        if (!actor.NeedDisplay || AreOtherPlayersOff || !HasRoomFor(actor)) return false;
        return IsUnderCanCreateAera(actor) ? ShouldShowWildPlayer || !IsWildMap : isIgnoreArea;
    }

    public bool CanShowMonster(Actor actor) => ShowShowMons(actor) && !IsMonsterCountTooMuch() && IsWantedNearby(actor);

    public bool CanShowNPCActor(Actor actor)
    {
        if (!IsWantedNearby(actor)) return false;
        if (!NPCTable.ContainData(actor.TypeID)) CustomDebug.Log($"ID:{actor.TypeID}在npc表未配置");
        return true;
    }

    public bool CanShowDrops(Actor actor) => !IsDropCountTooMuch() && IsWantedNearby(actor);

    public bool CanShowFollowers(Actor actor) => IsWantedWithOwner(actor, ShouldShowOthersFollower && !IsFollowerCountTooMuch());

    public bool CanShowPets(Actor actor) =>
        actor.ActData is PetData or Pet2Data && IsWantedWithOwner(actor, !IsPetCountTooMuch());

    public bool CanShowMounts(Actor actor) => actor.ActData is MountData mount
        && (mount.BelongID == 0 ? actor.NeedDisplay && mount.MountID > 0 && !actor.IsEntityCreated : IsWantedWithOwner(actor));

    public bool CanShowWing(Actor actor) => actor.ActData is WingData wing
        && (wing.BelongID == 0 ? actor.NeedDisplay && wing.BelongGo.Exists() : IsWantedWithOwner(actor));

    public bool CanShowBaby(Actor actor) =>
        IsWantedWithOwner(actor, ShouldShowOtherBaby) && (ShouldShowMyBaby || OwnerOf(actor) is { IsUnderPlayControl: false });

    public bool CanShowStoryActor(Actor actor) => actor.NeedDisplay && actor.ActData.ActorType == EActorType.Story;

    public bool CanShowStoneActor(Actor actor) => actor.NeedDisplay && actor.ActData.ActorType == EActorType.Stone;

    public bool CanShowMovieActor(Actor actor) => actor.NeedDisplay;

    public bool CanShowSnare(Actor actor) => IsWantedNearby(actor);

    public bool CanShowCollection(Actor actor) => IsWantedNearby(actor);

    public bool CanShowCountDown(Actor actor) => IsWantedNearby(actor);

    public bool CanShowEscort(Actor actor) => IsWantedNearby(actor);

    public bool CanShowSceneAI(Actor actor) =>
        (actor.GUID != UserDataManager.Instance.playeruid || actor.EntityID != 0) && IsWantedNearby(actor);

    public bool CanShowDragon(Actor actor) => CanShowSceneAI(actor);

    public bool CanDestroyOtherPlayers(Actor actor) => !actor.NeedDisplay
        || (!actor.IsUnderPlayControl
            && (AreOtherPlayersOff || (ShouldShowWildPlayer ? IsUnderCanDestroyAera(actor) : IsWildMap)));

    public bool CanDestroyMonster(Actor actor) => !ShowShowMons(actor) || IsUnwantedOrFar(actor);

    public bool CanDestroyFollowers(Actor actor) => !IsWantedWithOwner(actor, ShouldShowOthersFollower);

    /// <summary>Both kinds of pet follow the same rule.</summary>
    public bool CanDestroyPets(Actor actor, EActorType type) => !IsWantedWithOwner(actor);

    public bool CanDestroyMount(Actor actor) =>
        OwnerOf(actor) is null ? !actor.NeedDisplay || actor.ActData.MountID < 1 : !IsWantedWithOwner(actor);

    public bool CanDestroyWing(Actor actor) => !CanShowWing(actor);

    /// <summary>The local player's baby stays when its setting is disabled.</summary>
    public bool CanDestroyBaby(Actor actor) => !IsWantedWithOwner(actor, ShouldShowOtherBaby);

    public bool CanDestroyStoryActor(Actor actor) => !actor.NeedDisplay;

    public bool CanDestroyStoneActor(Actor actor) => !actor.NeedDisplay;

    public bool CanDestroyMovieActor(Actor actor) => !actor.NeedDisplay;

    public bool CanDestroyNPCActor(Actor actor) => IsUnwantedOrFar(actor);

    public bool CanDestroyDrops(Actor actor) => IsUnwantedOrFar(actor);

    public bool CanDestroySnare(Actor actor) => IsUnwantedOrFar(actor);

    public bool CanDestroyCollection(Actor actor) => IsUnwantedOrFar(actor);

    public bool CanDestroyCountDown(Actor actor) => IsUnwantedOrFar(actor);

    public bool CanDestroyEscort(Actor actor) => IsUnwantedOrFar(actor);

    public bool CanDestroySceneAI(Actor actor) => IsUnwantedOrFar(actor);

    public bool CanDestroyDragon(Actor actor) => IsUnwantedOrFar(actor);

    /// <summary>Level 5 has no entry of its own and uses the last one.</summary>
    static int AtDisplayLevel(int[] limits) => limits[Math.Clamp(GameSetting.GetDisplayLevel(), 1, limits.Length) - 1];

    /// <summary>
    /// A player must not be refused because of the slot that it holds itself. Otherwise a full view list of distant players would
    /// keep them all invisible when they come near, and no player in a crowd could morph.
    /// </summary>
    bool HasRoomFor(Actor player) =>
        player.IsEntityCreated || !IsPlayerCountTooMuch() || (curPlayerCount < MaxPlayerCount && viewList.Contains(player.GUID));

    /// <summary>Null without a local player, which fails every comparison.</summary>
    float? DistanceToPlayer(Actor actor) => actors.Player is { } player ? Vector3.Distance(actor.Pos, player.Pos) : null;

    bool IsWantedNearby(Actor actor) => actor.NeedDisplay && IsUnderCanCreateAera(actor);

    bool IsUnwantedOrFar(Actor actor) => !actor.NeedDisplay || IsUnderCanDestroyAera(actor);

    Actor? OwnerOf(Actor actor) => actor.ActData is ICompanionData data ? actors[data.BelongID] : null;

    /// <summary>The local player's companions are always wanted; another owner must have a model itself.</summary>
    bool IsWantedWithOwner(Actor actor, bool allowedForOthers = true) => actor.NeedDisplay
        && OwnerOf(actor) is { } owner && (owner.IsUnderPlayControl || (owner.IsEntityCreated && allowedForOthers));

    int CountBuilt(EActorType type)
    {
        var count = 0;
        foreach (var actor in CollectionsMarshal.AsSpan(actors.GetActorsOfType(type)))
        {
            if (actor.IsEntityCreated) count++;
        }
        return count;
    }
}
