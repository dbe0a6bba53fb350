namespace Vorn.Core;

/// <summary>
/// A table of states that share one blackboard. In each step the current state names the next one, and that state then acts.
/// The machine starts in Idle, without calling that state's <see cref="BaseAIState.StartState"/>.
/// </summary>
public class BaseAIMachine
{
    const int NeverSet = -1, Inactive = 0, Active = 1;

    /// <summary>Indexed by <see cref="EAIState"/>; null for the states that this machine lacks.</summary>
    protected BaseAIState?[] allStates = [];

    /// <summary>Never null after <see cref="Init"/>.</summary>
    public AISharedData sharedData { get; private set; } = null!;

    public int currentState { get; protected set; }

    /// <summary>1 if active, 0 if not, -1 before the first <see cref="SetActive"/>.</summary>
    public int IsActive { get; private set; } = NeverSet;

    public virtual void Init(Actor player)
    {
        sharedData = new AISharedData(player);
        SetData();
        InitState();
        foreach (var state in allStates) state?.Init(sharedData);
        currentState = (int)EAIState.Idle;
    }

    /// <summary>Fills <see cref="allStates"/>.</summary>
    public virtual void InitState() { }

    public virtual void Update()
    {
        if (IsActive == Active) Step();
    }

    /// <summary>Refreshes the machine's inputs before each decision.</summary>
    public virtual void UpdateData() { }

    /// <summary>Fills the new blackboard, before the states are created.</summary>
    public virtual void SetData() { }

    public virtual void SetActive(bool active)
    {
        var wanted = active ? Active : Inactive;
        if (wanted == IsActive) return;
        if (active) Enable();
        else Disable();
        IsActive = wanted;
    }

    public virtual void Enable()
    {
        foreach (var state in allStates) state?.Enable();
        currentState = (int)EAIState.Idle;
    }

    public virtual void Disable()
    {
        foreach (var state in allStates) state?.Disable();
        ResetShareData();
    }

    public virtual void ResetShareData() => sharedData.Reset();

    public void Reset()
    {
        foreach (var state in allStates) state?.Reset();
        currentState = (int)EAIState.Idle;
    }

    /// <summary>Fills <see cref="allStates"/> with states that already know their ids.</summary>
    private protected void SetStates(params ReadOnlySpan<BaseAIState> states)
    {
        allStates = new BaseAIState?[(int)EAIState.Fun + 1];
        foreach (var state in states) allStates[(int)state.CurrentState] = state;
    }

    /// <summary>One step, whether or not the machine is active.</summary>
    private protected void Step()
    {
        UpdateData();
        var current = allStates[currentState]!;
        var nextId = current.JudgeCondition();
        var next = allStates[nextId]!;
        if (next != current)
        {
            current.EndState();
            next.StartState();
        }
        currentState = nextId;
        next.DoInState();
    }
}
