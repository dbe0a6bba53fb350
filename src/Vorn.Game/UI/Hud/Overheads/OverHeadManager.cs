using System.Runtime.CompilerServices;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Gives each registered actor an overhead while the actor is alive and its head is on screen.</summary>
public sealed class OverHeadManager
{
    /// <summary>While the list holds this many records, a record that loses its actor is dropped instead of kept.</summary>
    const int maxCacheState = 50;

    const int poolMaxCount = 10, playerPoolMaxCount = 20, dropItemPoolMaxCount = 20;

    /// <summary>Seconds between two checks of which actors need an overhead.</summary>
    const float updateDT = 0.2f;

    /// <summary>The constant that lists the creation caps, in the order of <see cref="EHUDType"/>.</summary>
    const int CapsConstant = 93403;

    readonly List<ActorHUDState> hudStateList = new(16);

    // Indexed by EHUDType.
    readonly OverheadPool[] pools =
    [
        new(EHUDType.None, 30, poolMaxCount, static () => null),
        new(EHUDType.PlayerOverheadName, 30, playerPoolMaxCount, static () => new ActorOverHeadComp()),
        new(EHUDType.DropItemOverheadName, 30, dropItemPoolMaxCount, static () => new ItemOverHeadComp()),
        new(EHUDType.MonsterOverheadName, 20, poolMaxCount, static () => new MonsterOverHeadComp()),
        new(EHUDType.NPC, 30, poolMaxCount, static () => new NPCOverHeadComp()),
        new(EHUDType.CountDown, 20, poolMaxCount, static () => new CountDownOverHeadComp()),
        new(EHUDType.Stone, 20, poolMaxCount, static () => new StoneOverHeadComp()),
        new(EHUDType.Collection, 20, poolMaxCount, static () => new CollectionOverHeadComp()),
        new(EHUDType.Follower, 20, poolMaxCount, static () => new FollowerOverHeadComp()),
        new(EHUDType.Fruit, 30, poolMaxCount, static () => new FruitOverHeadComp()),
    ];

    readonly BusHandlers busHandlers;
    SceneObject? playerHUDRoot;
    float lastUpdateTime;
    bool isRunning;

    public OverHeadManager() => busHandlers = new BusHandlers { Commands = [(NoticeCommand.PlayerRelive, PlayerRelive)] };

    public static OverHeadManager Instance => Shared.Of<OverHeadManager>();

    /// <summary>The parent of all overhead panels. Creating it, on first use, also reads the creation caps.</summary>
    public SceneObject PlayerHUDRoot
    {
        get
        {
            if (playerHUDRoot.Exists()) return playerHUDRoot;
            playerHUDRoot = HUDManager.Instance.CreateLayer("ActorHudRoot");
            // Behind the damage numbers, whichever layer was created first.
            playerHUDRoot.Transform.SiblingIndex = 0;
            ReadCaps();
            return playerHUDRoot;
        }
    }

    public void Init() => busHandlers.Register();

    public void OnEnter()
    {
        isRunning = true;
        // Every map change goes through OnDestroy, which ends the subscription.
        busHandlers.Register();
    }

    public void OnExit() => Reset();

    public void Reset()
    {
        DestroyAllItems();
        isRunning = false;
    }

    public void OnDestroy()
    {
        Reset();
        busHandlers.Remove();
    }

    public void Update()
    {
        if (!isRunning) return;
        var now = App.Current.Clock.Time;
        if (now - lastUpdateTime > updateDT)
        {
            lastUpdateTime = now;
            CheckToShowOrRecycle();
        }
        for (var i = 0; i < hudStateList.Count; i++)
        {
            if (hudStateList[i].actor is { IsDead: false }) hudStateList[i].LateUpdatePos();
        }
    }

    public void ShowHUDName(Actor actor, EHUDType hudType)
    {
        var state = AddToStateList(actor, hudType);
        if (isRunning && !CanAutoRecycle(actor)) ShowHudState(state);
    }

    public void ResetShowHUDName(Actor actor) => GetActorHudState(actor)?.ResetShow();

    public void HideHUDName(Actor act)
    {
        if (GetActorHudState(act) is { } state) FreeActorHudState(state);
    }

    /// <summary>Recolours the name of an actor that has entered or left the player's hostile list.</summary>
    public void ResetNameByMaliceActor(Actor? actor) => GetActorHudState(actor)?.hudUI?.ResetHeadContent();

    public void PlayerRelive(string command)
    {
        if (ActorManager.Instance.Player is { } player) ShowHUDName(player, EHUDType.PlayerOverheadName);
    }

    public bool CanAutoRecycle(Actor? act) => !act.IsAlive() || !act.IsOverHeadInsideScreen(HUDManager.OverheadScreenMargin);

    /// <summary>Returns the number of idle overheads that are kept of a kind.</summary>
    public int GetMaxCount(EHUDType hudType) => pools[(int)hudType].MaxIdleCount;

    public ActorHUDState? GetActorHudState(Actor? act)
    {
        if (act == null) return null;
        foreach (var state in hudStateList)
        {
            if (state.actor?.GUID == act.GUID) return state;
        }
        return null;
    }

    /// <summary>
    /// Moves the overheads once more, after the actors and the camera have moved. <see cref="Update"/> runs before both, so
    /// without this step every overhead would trail its actor by a frame.
    /// </summary>
    [MethodImpl(CodePatch.Replaceable)]
    internal void LateUpdate()
    {
        foreach (var state in hudStateList)
        {
            if (state.actor.IsAlive() && state.hudUI is { isShow: true }) state.hudUI.Follow();
        }
    }

    /// <summary>Fills the shown overheads again: a language change resets the texts of all panels.</summary>
    internal void ChangeLanguage()
    {
        foreach (var state in hudStateList)
        {
            if (state.hudUI != null) ShowHudState(state);
        }
    }

    void ReadCaps()
    {
        foreach (var (pool, text) in pools.Zip(ConstText.List(CapsConstant)))
        {
            pool.CreateMaxCount = ConstText.ToInt(CapsConstant, text) ?? pool.CreateMaxCount;
        }
    }

    /// <summary>A record that follows one that is dropped here waits for the next check.</summary>
    void CheckToShowOrRecycle()
    {
        for (var i = 0; i < hudStateList.Count; i++)
        {
            var state = hudStateList[i];
            if (state.actor is { IsDestroy: true }) FreeActorHudState(state);
            else if (CanAutoRecycle(state.actor)) RecycleUIComp(state);
            else if (state.hudUI == null) ShowHudState(state);
        }
    }

    ActorHUDState AddToStateList(Actor actor, EHUDType hudType)
    {
        if (GetActorHudState(actor) is { } known)
        {
            known.actor = actor;
            ChangeKind(known, hudType);
            return known;
        }
        var state = GetFreeActorHudState();
        if (state == null)
        {
            hudStateList.Add(state = new ActorHUDState(actor, hudType, null));
        }
        else
        {
            state.actor = actor;
            state.hudType = hudType;
        }
        return state;
    }

    void ChangeKind(ActorHUDState state, EHUDType hudType)
    {
        // A targeted gather point keeps its own overhead: the target's would have no name, and nothing switches it back.
        var isTargetedGatherPoint = hudType == EHUDType.MonsterOverheadName && state.actor?.ActData is CollectionData;
        if (hudType == state.hudType || isTargetedGatherPoint) return;
        RecycleUIComp(state);
        state.hudType = hudType;
    }

    ActorHUDState? GetFreeActorHudState() => hudStateList.Find(static state => state.actor == null);

    void ShowHudState(ActorHUDState state)
    {
        if (state.actor != null) (state.hudUI ??= GetUIComp(state.hudType))?.Show(state.actor);
    }

    HUDUIComp? GetUIComp(EHUDType hudType)
    {
        if (pools[(int)hudType].TakeIdle() is { } idle) return idle;
        var created = CreateNewHUDByType(hudType);
        created?.SetParent(PlayerHUDRoot);
        return created;
    }

    HUDUIComp? CreateNewHUDByType(EHUDType hudType) => pools[(int)hudType].Create();

    void RecycleUIComp(ActorHUDState state)
    {
        if (state.hudUI != null) pools[(int)state.hudType].Return(state.hudUI);
        state.hudUI = null;
    }

    void FreeActorHudState(ActorHUDState state)
    {
        RecycleUIComp(state);
        state.ClearData();
        if (hudStateList.Count >= maxCacheState) hudStateList.Remove(state);
    }

    void DestroyAllItems()
    {
        for (var i = hudStateList.Count - 1; i >= 0; i--)
        {
            hudStateList[i].hudUI?.OnDestroy();
            hudStateList[i].hudUI = null;
        }
        hudStateList.Clear();
        foreach (var pool in pools) pool.Clear();
    }
}
