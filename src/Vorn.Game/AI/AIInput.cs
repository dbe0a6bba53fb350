namespace Vorn.Core;

/// <summary>Updates the player's targets in the input step, before any touch is handled.</summary>
public sealed class AIInput : AbstractInput
{
    public override void Init() { }

    public override void CheckClick() => PlayerIToAController.Instance.PlayerAIPerFrame();

    public override void Destroy() { }
}
