namespace Vorn.Core;

/// <summary>Draws the map's next patrol point; the Move state then walks there.</summary>
public sealed class PlayerAIPartrolState() : PlayerAIState(EAIState.Partrol)
{
    public override void DoInState() => aiSharedData.patrolPos = PatrolTable.GetNextPatrolPoint();
}
