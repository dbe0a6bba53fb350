using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.UI.JoyStick;

namespace Vorn.UI;

/// <summary>Owns the stick and the receiver of scene taps, and enables and disables them as maps are entered and left.</summary>
public sealed class BattleInputManager
{
    JoyStick? joystick;
    ScreenCastRay? screenCastRay;

    public static BattleInputManager Instance => Shared.Of<BattleInputManager>();

    /// <summary>Set by the scripts. Even while it is false, a drag shows and drives the stick.</summary>
    public bool CanShow { get; set; }

    public void Init() { }

    /// <summary>Does nothing: the scripts own the skill buttons.</summary>
    public void InitSkillButtons() { }

    /// <inheritdoc cref="InitSkillButtons"/>
    public void ChangeSkillButtonState(bool active) { }

    public void InitJoystick(EJoyStickState joyState)
    {
        if (joystick == null) (joystick = new JoyStick()).Init();
        joystick.ChangeState((int)joyState);
    }

    public void ChangeJoyStrictState(EJoyStickState joyState) => InitJoystick(joyState); // sic

    public void InitScreenCastRay()
    {
        if (screenCastRay.Exists()) return;
        var holder = App.Current.World.Create("ScreenCastRay");
        UIRoot.Instance.AddUIChild(holder);
        holder.Transform.LocalPosition = Vector3.Zero;
        holder.Transform.LocalScale = Vector3.One;
        (screenCastRay = holder.Add<ScreenCastRay>()).Init();
    }

    public void ChangeScreenCastRay(bool active)
    {
        InitScreenCastRay();
        screenCastRay?.ChangeState(active);
    }

    public void EnterScene()
    {
        ChangeScreenCastRay(true);
        ChangeSkillButtonState(true);
        ChangeJoyStrictState(CanShow ? EJoyStickState.NormalShow : EJoyStickState.NormalHide);
    }

    public void LeaveScene()
    {
        ChangeScreenCastRay(false);
        ChangeJoyStrictState(EJoyStickState.NormalHide);
        ChangeSkillButtonState(false);
    }

    public void Destroy()
    {
        joystick?.Destory();
        // Beside the next manager's receiver, this one would handle every tap a second time.
        if (screenCastRay.Exists()) screenCastRay.Object.Destroy();
        joystick = null;
        screenCastRay = null;
        Shared.Forget<BattleInputManager>();
    }
}
