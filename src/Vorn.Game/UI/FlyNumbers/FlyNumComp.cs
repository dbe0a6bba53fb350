using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// One pooled number and its panel. The base class plays the animation of cast numbers: a short motion phase in which the number
/// pops out of the actor's head, then an exit phase in which it holds, rises and fades.
/// </summary>
public abstract class FlyNumComp
{
    private protected const float scaleFactor = 1.3f;

    // Seconds: the motion phase, the exit phase, and the still start of the exit phase.
    const float lastTime = 0.12f, lastTime2 = 0.7f, HoldTime = 0.3f;

    /// <summary>Screen pixels per advance.</summary>
    const float RiseStep = 3;

    /// <summary>A number ends early at this height above the actor's head, in reference pixels.</summary>
    const float MaxRise = 250;

    private protected TextView? textView;
    private protected Actor? actor;
    private protected EHurtType damageType;
    private protected long num;
    private protected bool isRunning;
    private protected float passTime;
    private protected Vector2 startUIPos;

    /// <summary>The frame of the last advance; 0 for a number that advances in every frame.</summary>
    private protected int lastUpdateTime;

    readonly string flyNumID;
    Vector3 headPos;
    Vector2 position;
    FlyNumCurves.Band band;
    float exitTime;
    bool isShow, isExit_1;

    private protected FlyNumComp(EFlyNumType flyNumType, string flyNumID)
    {
        this.flyNumType = flyNumType;
        this.flyNumID = flyNumID;
    }

    public EFlyNumType flyNumType { get; }

    /// <summary>Null until the number is first shown.</summary>
    public UICompInstance? flyNumCompInstance { get; private set; }

    public string textID => "numtext";

    /// <summary>The first number of a kind waits for its panel instead of being lost.</summary>
    private protected bool IsWaitingForPanel => flyNumCompInstance is { IsLoading: true };

    private protected static Clock Clock => App.Current.Clock;

    /// <summary>Makes later numbers use the words of the current language.</summary>
    public static void SetDamageTypeArray() => FlyNumStyles.Instance.ForgetWords();

    public bool IsInited() => lastUpdateTime == 0;

    public bool TimeLastEnough() => Clock.Frame - lastUpdateTime > 1;

    /// <summary>Starts the animation, or restarts it with a new amount.</summary>
    public void Show(Actor? actor, long num, EHurtType damageType, Vector3 dir)
    {
        if (actor == null) return;
        this.actor = actor;
        this.num = num;
        this.damageType = damageType;

        isShow = true;
        isRunning = true;
        isExit_1 = false;
        passTime = 0;
        exitTime = 0;

        headPos = actor.HeadPos;
        startUIPos = HUDManager.ChangeWorldPosToScreenPos(headPos).Xy();
        band = FlyNumCurves.BandOf(startUIPos.X, App.Current.Screen.Width);
        if (flyNumCompInstance != null) Present();
        else flyNumCompInstance = UICompInstanceManager.Instance.RequestRes(flyNumID, UILoaded, needSelfCanvas: false);
    }

    public virtual void UILoaded(string compName, UICompInstance compInstance, int? asElemIndex)
    {
        flyNumCompInstance = compInstance;
        compInstance.SetParent(FlynumManager.Instance.FlyNumRoot.Transform);
        textView = compInstance.GetTextViewByID(textID);
        if (isShow) Present();
    }

    /// <summary>Advances by one frame. Returns false when the number has finished.</summary>
    public virtual bool OnLateProcess()
    {
        if (!isRunning || !isShow) return false;
        if (textView == null) return IsWaitingForPanel;
        ApplyPose();
        passTime += Clock.Delta;
        return isRunning = passTime <= lastTime || AdvanceExit();
    }

    public void Hide()
    {
        lastUpdateTime = 0;
        isShow = false;
        isRunning = false;
        actor = null;
        flyNumCompInstance?.Hide();
    }

    public void OnDestroy()
    {
        UICompInstanceManager.Instance.DestroyUIPanel(flyNumCompInstance);
        actor = null;
        textView = null;
        isShow = false;
        flyNumCompInstance = null;
    }

    /// <summary>Sets the text and its style for the current amount and hit type.</summary>
    private protected abstract void Fill(TextView text, FlyNumStyles styles);

    /// <summary>Positions and scales the text for the current time.</summary>
    private protected virtual void ApplyPose()
    {
        var percent = passTime / lastTime;
        Place(isExit_1 ? position : startUIPos + FlyNumCurves.Offset(percent, band), FlyNumCurves.Scale(percent));
    }

    private protected virtual void SetAlpha(float alpha) => textView!.SetAlpha(alpha);

    private protected void Place(Vector2 screenPos, float scale)
    {
        MoveTo(screenPos);
        textView!.SetScale(new Vector3(scaleFactor * scale), isTemp: false);
    }

    /// <summary>Poses the text too, so that a reused panel is never drawn where and as faded as it last ended.</summary>
    void Present()
    {
        flyNumCompInstance!.Show();
        if (textView == null) return;
        Fill(textView, FlyNumStyles.Instance);
        SetAlpha(1);
        ApplyPose();
    }

    void MoveTo(Vector2 screenPos)
    {
        position = screenPos;
        textView!.SetPosition(new Vector3(screenPos, 0), adaptResolution: false, directly: true);
    }

    bool AdvanceExit()
    {
        // A killing blow's number outlives its actor.
        if (actor is { IsDestroy: false }) headPos = actor.HeadPos;
        var rise = position.Y - HUDManager.ChangeWorldPosToScreenPos(headPos).Y;
        if (rise >= MaxRise * UIRoot.ScaleFactorBaseOn720) return false;
        if (exitTime > HoldTime)
        {
            MoveTo(position + new Vector2(0, RiseStep));
            SetAlpha(FlyNumCurves.Alpha(exitTime / lastTime2));
        }
        exitTime += Clock.Delta;
        isExit_1 = true;
        return exitTime <= lastTime2;
    }
}
