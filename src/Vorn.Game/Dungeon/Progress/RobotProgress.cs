namespace Vorn.Core;

/// <summary>A duel that robots fight on both sides while the player watches.</summary>
public sealed class RobotProgress : AbstractDupProgress
{
    private protected override ECamType CameraMode => ECamType.Static;

    public override void ReallyStart()
    {
        base.ReallyStart();
        PlayerIToAController.Instance.ChangeModel(EPlayerInputModel.Disable);
    }
}
