using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The floating stick. Its touch area covers the screen behind all panels. A drag shows the stick where the finger went down and
/// steers the player; a touch that doesn't move is posted as a tap for <see cref="ScreenCastRay"/>. Positions are screen pixels.
/// </summary>
public sealed class JoyStick
{
    const string componentID = "joystrick", bgNameID = "joystrict_bg", buttonNameID = "joystrick"; // sic
    const string lightDirID = "jst_light";
    const string TriggerId = "Joystrict"; // sic

    /// <summary>How far a tap may slip, in reference pixels. A mouse rarely stays perfectly still during a click.</summary>
    const float TapSlop = 6;

    readonly BusHandlers busHandlers;
    UICompInstance? joystickUICompInstance;
    UITriggerAera? joyStickTriggerArea;
    EJoyStickState currentState;
    bool isReady;

    /// <summary>The far corner of the touch area at rest; the near corner is the origin.</summary>
    Vector2 joystickActiveRect;

    Vector2 centerPos, pressPos;
    float BGSize, buttonSize;

    /// <summary>The finger has not left the dead zone yet.</summary>
    bool isFirstClick;

    /// <summary>The touch is still a tap.</summary>
    bool isOnlyClick;

    /// <summary>The release will be reported to the controller.</summary>
    bool isReleaseClick;

    public JoyStick() => busHandlers = new BusHandlers
    {
        Messages = [(ENotificationInfo.ClickCollection, SetReleaseState), (ENotificationInfo.ClickStone, SetReleaseState)],
        Commands = [(NoticeCommand.PlayerDie, PlayerDie), (NoticeCommand.PlayerRelive, PlayerRelive)],
    };

    public enum EJoyStickState
    {
        NormalShow,
        NormalHide,
        Max,
    }

    static NotificationManager Bus => NotificationManager.Instance;

    static PlayerIToAController Controller => PlayerIToAController.Instance;

    /// <summary>Null while the panel is loading.</summary>
    UICompInstance? Panel => joystickUICompInstance is { IsLoaded: true } panel ? panel : null;

    public void Init()
    {
        if (currentState == EJoyStickState.NormalHide) return;
        busHandlers.Register();
        RequestPanel();
    }

    public void Destory() // sic
    {
        busHandlers.Remove();
        joystickUICompInstance?.Recycle();
        joystickUICompInstance = null;
    }

    public void UILoaded(string compName, UICompInstance uiComp, int? asElemIndex)
    {
        joystickUICompInstance = uiComp;
        SetData();
        HideJoystrict();
        isReady = true;
    }

    public void SetData()
    {
        SetButtonData();
        joystickActiveRect = new Vector2(App.Current.Screen.Width, App.Current.Screen.Height);
        var area = joyStickTriggerArea = new UITriggerAera { IsActive = true, YieldsToPinch = true };
        area.SetSquareArea(TriggerId, UISelectionDepth.DEPTH_MAIN_VIEW, Vector2.Zero, joystickActiveRect);
        area.SetDelegate(OnPress, OnMove, OnRelease, cancel: OnCancel);
        // The panel registers the area, and unregisters it when it is recycled.
        Panel?.RegistButtonTrigger(area);
        HideJoystrickBG();
    }

    public void SetButtonData()
    {
        if (Panel is not { } panel) return;
        centerPos = panel.GetPosByID(bgNameID);
        BGSize = panel.GetSizeByID(bgNameID).X;
        buttonSize = panel.GetSizeByID(buttonNameID).X;
    }

    public void ChangeState(int stateID)
    {
        currentState = (EJoyStickState)stateID;
        if (currentState == EJoyStickState.NormalHide) HideJoystrict();
        else ShowJoystrict();
    }

    /// <summary>Shows the panel; its elements stay transparent until a drag.</summary>
    public void ShowJoystrict()
    {
        Panel?.Show();
        joyStickTriggerArea?.SetActive(true);
        ResetComp();
    }

    /// <summary>The touch area stays active.</summary>
    public void HideJoystrict() => Panel?.Hide();

    public void ShowJoystrickBG() => SetAlpha(1);

    public void HideJoystrickBG() => SetAlpha(0);

    public void ResetComp()
    {
        joyStickTriggerArea?.SetRect(Vector2.Zero, joystickActiveRect);
        Place(buttonNameID, centerPos);
        HideJoystrickBG();
    }

    public void OnStartShowJoystice() // sic
    {
        ShowJoystrict();
        ShowJoystrickBG();
        Place(bgNameID, pressPos);
        Place(lightDirID, pressPos);
        Place(buttonNameID, pressPos);
        SetButtonData();
    }

    public void PlayerDie(string command)
    {
        ResetComp();
        HideJoystrict();
    }

    public void PlayerRelive(string command) => ShowJoystrict();

    /// <summary>The scripts walk the player to a tapped gatherable or stone, and the release must not end that walk.</summary>
    public void SetReleaseState(int messageID, object? content) => isReleaseClick = false;

    public void OnPress(string id, Vector2 pos)
    {
        if (!isReady) return;
        pressPos = pos;
        CastJoyStickPress(new Vector3(pos, 0));
        OnStartShowJoystice();
        isFirstClick = isOnlyClick = isReleaseClick = true;
        HideJoystrict();
    }

    /// <summary>Called in every frame of a touch, also while the finger rests.</summary>
    public void OnMove(string id, Vector2 pos)
    {
        if (!isReady || Panel is not { } panel) return;
        var distance = Vector2.Distance(pos, pressPos);
        if (isOnlyClick && distance <= TapSlop * UIRoot.ScaleFactorBaseOn720) return;
        isOnlyClick = false;
        OnStartShowJoystice();
        isFirstClick &= distance <= buttonSize / 2;
        var target = isFirstClick ? centerPos : pos;
        // The area follows the finger, so that a release outside the window still hits it.
        joyStickTriggerArea?.Center = target;
        joyStickTriggerArea?.SetRect(pos - centerPos, pos - centerPos + joystickActiveRect);
        var knob = ClampJoystrickPos(target);
        Place(buttonNameID, knob);
        if (!isFirstClick && distance > 0) CastJoyStickMove(new Vector3(target, 0));
        TurnLight(panel, knob - centerPos);
    }

    public void OnRelease(string id, Vector2 pos)
    {
        if (!isReady) return;
        if (isOnlyClick)
        {
            isOnlyClick = false;
            Bus.PostMessage(ENotificationInfo.JoyStickClick, pos);
        }
        if (isReleaseClick) CastJoyStickRelease(new Vector3(pos, 0));
        ResetComp();
        HideJoystrict();
    }

    /// <summary>Keeps the knob inside the base.</summary>
    public Vector2 ClampJoystrickPos(Vector2 newPos) =>
        centerPos + (ChangePosToNormalDir(new Vector3(newPos, 0)) * Math.Min(BGSize / 2, Vector2.Distance(newPos, centerPos)));

    public Vector2 ChangePosToNormalDir(Vector3 pos) => new Vector3(pos.Xy() - centerPos, 0).Normalized().Xy();

    public void CastJoyStickPress(Vector3 pos) => Controller.PressJoystrick();

    public void CastJoyStickMove(Vector3 newPos) => Controller.MoveJoystrick(ChangePosToNormalDir(newPos));

    public void CastJoyStickRelease(Vector3 pos) => Controller.ReleaseJoystrick(true);

    void OnCancel(string id, Vector2 pos)
    {
        isOnlyClick = false;
        OnRelease(id, pos);
    }

    /// <summary>The panel is kept from the request on, so that <see cref="Destory"/> also cancels a pending load.</summary>
    void RequestPanel()
    {
        isReady = false;
        joystickUICompInstance = UICompInstanceManager.Instance.RequestRes(componentID, UILoaded, needSelfCanvas: true);
    }

    void TurnLight(UICompInstance panel, Vector2 offset)
    {
        if (panel.GetButtonViewByID(lightDirID) is { } light)
        {
            var counterClockwiseFromUp = float.RadiansToDegrees(MathF.Atan2(-offset.X, offset.Y));
            light.SetAngle(new Vector3(0, 0, (counterClockwiseFromUp + 360) % 360));
            return;
        }
        UICompInstanceManager.Instance.DestroyUIPanel(panel);
        RequestPanel();
    }

    void Place(string id, Vector2 pos) => Panel?.SetPosByID(id, pos, adaptResolution: false);

    void SetAlpha(float alpha)
    {
        foreach (var id in (ReadOnlySpan<string>)[bgNameID, buttonNameID, lightDirID]) Panel?.SetAlphaByID(id, alpha);
    }
}
