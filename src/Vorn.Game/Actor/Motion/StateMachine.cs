using static Vorn.Core.ECharactorStateECont;

namespace Vorn.Core;

/// <summary>The state handlers of one model, and the rule for changing between them.</summary>
/// <param name="stateWatcher">Can veto a state, and is notified of every change.</param>
sealed class StateMachine(StateWatcher stateWatcher)
{
    /// <summary>As a group index: the state's first group, or whichever is playing if the state is already current.</summary>
    public const int AnyGroup = -1;

    const int StateCount = (int)StandState;

    /// <summary>Indexed by state. Null for slot 0 and for the states that the entity lacks.</summary>
    readonly BaseStateHandler?[] allStateHandlerArray = new BaseStateHandler?[StateCount + 1];

    EntityVO? entityVO;
    bool isBound;

    public BaseStateHandler? chooseStateHandler { get; private set; }

    /// <summary>The handler that was current when the latest change passed its tests, or that was ended by force.</summary>
    public BaseStateHandler? lastStateHandler { get; private set; }

    /// <summary>A state to try once, as soon as the current state would give way to Idle.</summary>
    public ECharactorStateECont nextToDoState { get; set; } = NoneState;

    public ECharactorStateECont State => chooseStateHandler?.TheStateType ?? NoneState;

    /// <summary>The current state has played its group to the end and waits for the next command.</summary>
    public bool HasEnded => chooseStateHandler is { CurrentGroupIndex: < 0 };

    public bool IsFree => State switch
    {
        NoneState or IdleState => true,
        BornState or DieState => false,
        _ => CanChange(IdleState, 0),
    };

    public BaseStateHandler? this[ECharactorStateECont state] =>
        (uint)state < allStateHandlerArray.Length ? allStateHandlerArray[(int)state] : null;

    /// <summary>Keeps the handlers if a pooled model is reused for the same entity.</summary>
    public void Bind(Actor actor, EntityVO? entity)
    {
        isBound = true;
        if (entity != null && entity.entityID == entityVO?.entityID)
        {
            foreach (var handler in allStateHandlerArray) handler?.UpdateActor(actor);
            return;
        }
        DestroyHandlers();
        entityVO = entity;
        if (entity == null) CustomDebug.LogError("entityVO == null");
        else BuildHandlers(actor, entity);
    }

    public void Unbind()
    {
        foreach (var handler in allStateHandlerArray) handler?.EndState();
        chooseStateHandler = null;
        lastStateHandler = null;
        nextToDoState = NoneState;
        isBound = false;
    }

    public void Destroy()
    {
        DestroyHandlers();
        entityVO = null;
        isBound = false;
    }

    public bool CanChange(ECharactorStateECont state, int groupIndex) =>
        chooseStateHandler?.CanChangeToState(state, this[state]?.GetGroupByIndex(groupIndex)) ?? true;

    /// <param name="isForce">Skips the level test, but not the watcher's veto.</param>
    public bool Change(ECharactorStateECont state, int groupIndex, bool isForce)
    {
        var index = groupIndex == AnyGroup ? 0 : groupIndex;
        if (!isBound || (!isForce && !CanChange(state, index)) || stateWatcher.IsBlackStateList(state)) return false;
        lastStateHandler = chooseStateHandler;
        if (this[state] is not { } next || next.GetGroupByIndex(index) == null) return false;
        if (next == chooseStateHandler && (groupIndex == AnyGroup || next.CurrentGroupIndex == index)) return true;
        chooseStateHandler?.EndState();
        chooseStateHandler = next;
        next.StartState(index);
        stateWatcher.OnStateChange(state);
        return true;
    }

    /// <summary>Ends the current state, so that it can't refuse the change to <paramref name="next"/>.</summary>
    public void MakeWayFor(ECharactorStateECont next)
    {
        if (chooseStateHandler == null || State == next) return;
        chooseStateHandler.EndState();
        lastStateHandler = chooseStateHandler;
        chooseStateHandler = null;
    }

    public void Update(float deltaTime)
    {
        if (chooseStateHandler == null) return;
        chooseStateHandler.OnProcess(deltaTime);
        if (nextToDoState == NoneState || !IsFree) return;
        Change(nextToDoState, AnyGroup, isForce: false);
        nextToDoState = NoneState;
    }

    static BaseStateHandler? CreateState(ECharactorStateECont state, Actor actor, List<GroupInGroups>? groups) => state switch
    {
        BornState => new BornHandler(actor, groups),
        IdleState => new IdleHandler(actor, groups),
        MoveState => new MoveHandler(actor, groups),
        HitState => new HitHandler(actor, groups),
        DizzyState => new DizzyHandler(actor, groups),
        SkillState => new SkillHandler(actor, groups),
        StoryState => new StoryHandler(actor, groups),
        DieState => new DieHandler(actor, groups),
        CheerState => new CheerHandler(actor, groups),
        FunState => new FunHandler(actor, groups),
        KnockState => new KnockHandler(actor, groups),
        StandState => new StandUpHandler(actor, groups),
        _ => null,
    };

    void BuildHandlers(Actor actor, EntityVO entity)
    {
        var entries = entity.groupsInStateArray ?? [];
        if (entries.Length != StateCount)
        {
            var padding = Enumerable.Repeat(new GroupsInState { groupType = -1 }, StateCount);
            entity.groupsInStateArray = entries = [.. entries.Concat(padding).Take(StateCount)];
        }
        foreach (var entry in entries)
        {
            var state = (ECharactorStateECont)(entry.groupType + 1);
            if (CreateState(state, actor, entry.groupInGroupsArray) is { } handler) allStateHandlerArray[(int)state] = handler;
        }
    }

    void DestroyHandlers()
    {
        for (var i = allStateHandlerArray.Length - 1; i >= 0; i--) allStateHandlerArray[i]?.OnDestroy();
        Array.Clear(allStateHandlerArray);
        chooseStateHandler = null;
        lastStateHandler = null;
        nextToDoState = NoneState;
    }
}
