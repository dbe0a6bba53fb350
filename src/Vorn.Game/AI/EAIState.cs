namespace Vorn.Core;

/// <summary>A state's id, which is also its index in a machine's state table.</summary>
public enum EAIState
{
    Idle,
    Move,
    Attack,
    Rush,
    Pick,
    Partrol, // sic

    /// <summary>No state is current.</summary>
    Max,
    Story,
    Fun,
}
