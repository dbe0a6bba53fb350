using Vorn.Core;

namespace Vorn.UI;

/// <summary>Stand-in: the joystick, the skill buttons and taps on the scene.</summary>
public sealed class BattleInputManager
{
    public static BattleInputManager Instance => Shared.Of<BattleInputManager>();

    public bool CanShow { get; set; }

    public void Destroy() => Shared.Forget<BattleInputManager>();

    public void EnterScene() { }

    public void LeaveScene() { }
}
