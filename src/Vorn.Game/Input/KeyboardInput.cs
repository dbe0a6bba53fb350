using System.Collections.Immutable;
using System.Numerics;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

public enum EMoveDir : byte
{
    None,
    Forward,
    Back,
    Left,
    Right,
}

/// <summary>The state of one movement key.</summary>
public sealed class KeyboardDirState(EMoveDir moveDir)
{
    public EMoveDir DirType => moveDir;

    public bool IsActive { get; private set; }

    /// <summary>When the key was pressed, in seconds of game time.</summary>
    public float ActiveTime { get; private set; }

    public void Press()
    {
        if (!IsActive) ActiveTime = App.Current.Clock.Time;
        IsActive = true;
    }

    public void NoPress() => IsActive = false;
}

/// <summary>
/// Keyboard movement and combat. If several direction keys are held, the most recently pressed one wins. The engine withholds
/// these keys while a text field has the focus.
/// </summary>
public sealed class KeyboardInput
{
    static readonly ImmutableArray<(Key Key, EMoveDir Dir, Vector2 Vector)> Directions =
    [
        (Key.W, EMoveDir.Forward, new Vector2(0, 1)),
        (Key.S, EMoveDir.Back, new Vector2(0, -1)),
        (Key.A, EMoveDir.Left, new Vector2(-1, 0)),
        (Key.D, EMoveDir.Right, new Vector2(1, 0)),
    ];

    readonly KeyboardDirState[] keyBoardStateArray = [.. Directions.Select(static row => new KeyboardDirState(row.Dir))];
    readonly PlayerIToAController controller;
    EMoveDir lastMoveDir;

    public KeyboardInput() : this(PlayerIToAController.Instance) { }

    internal KeyboardInput(PlayerIToAController controller) => this.controller = controller;

    /// <summary>Set by the Lua scripts. An open message box disables the keys too.</summary>
    public static bool canInput
    {
        get => Shared.Of<InputState>().Enabled;
        set => Shared.Of<InputState>().Enabled = value;
    }

    public void Update()
    {
        if (!canInput || MsgBoxManager.Instance.Request != null)
        {
            StopMoving();
            return;
        }
        var input = App.Current.Input;
        for (var key = Key.D1; key <= Key.D8; key++)
        {
            if (input.WentDown(key)) controller.PressButtonDown(key - Key.D1);
            if (input.WentUp(key)) controller.ReleaseButtonUp(key - Key.D1);
        }
        if (input.IsHeld(Key.F5) && Config.GmEnable == 1) LuaManager.Instance.GetLua("LuaDebugView")?.Call("open");
        Move(input);
        // Tab signs out, which a player must not trigger by accident.
        if (!input.WentDown(Key.Tab) || Config.GmEnable != 1) return;
        NotificationManager.Instance.PostCommand(NoticeCommand.SET_NOT_PRESERVE_UI);
        MainUpdate.Instance.ResetAccount(true);
    }

    void Move(Input input)
    {
        KeyboardDirState? newest = null;
        for (var i = 0; i < Directions.Length; i++)
        {
            var state = keyBoardStateArray[i];
            if (input.IsHeld(Directions[i].Key)) state.Press();
            else state.NoPress();
            if (state.IsActive && !(newest?.ActiveTime > state.ActiveTime)) newest = state;
        }
        var dir = newest?.DirType ?? EMoveDir.None;
        if (dir == EMoveDir.None)
        {
            StopMoving();
            return;
        }
        if (dir == lastMoveDir)
        {
            controller.MoveJoystrick(Directions[dir - EMoveDir.Forward].Vector);
        }
        else
        {
            controller.PressJoystrick();
        }
        lastMoveDir = dir;
    }

    void StopMoving()
    {
        if (lastMoveDir != EMoveDir.None) controller.ReleaseJoystrick(true);
        lastMoveDir = EMoveDir.None;
    }

    sealed class InputState
    {
        public bool Enabled = true;
    }
}
