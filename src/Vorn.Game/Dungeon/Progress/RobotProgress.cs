namespace Vorn.Core;

/// <summary>A duel that robots fight on both sides while the player watches.</summary>
public sealed class RobotProgress : AbstractDupProgress
{
    public override void OnExit(string reason)
    {
        base.OnExit(reason);
        // If the map is left before its nodes have loaded, no dealer clears the fighters' data, and the next duel would use it.
        RobPVPManager.Instance.DestroyTargetActor();
    }

    public override void ReallyStart()
    {
        base.ReallyStart();
        PlayerIToAController.Instance.ChangeModel(EPlayerInputModel.Disable);
    }
}
