namespace Vorn.Core;

/// <summary>Waits for a goal or a target.</summary>
public sealed class PlayerAIIdleState() : PlayerAIState(EAIState.Idle);
