// Stubs for the input, movement and combat classes that the core and session code call. Not implemented yet.
namespace Vorn.Core;

/// <summary>Generates input while auto-battle is on.</summary>
public sealed class AIInput : AbstractInput
{
    public override void Init() { }

    public override void CheckClick() => PlayerIToAController.Instance.PlayerAIPerFrame();

    public override void Destroy() { }
}
