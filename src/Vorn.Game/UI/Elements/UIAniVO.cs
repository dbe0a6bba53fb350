using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

public enum EUIAniType
{
    LerpPos,

    /// <summary>In an arc.</summary>
    CurvePos,
    LerpScale,
    LerpAlpha,
}

/// <summary>
/// A slide of a whole panel, fast at first and slow at the end. Its owner asks for the value in each frame while
/// <see cref="IsInValue"/>, and no longer: behind the end it runs back.
/// </summary>
/// <param name="lastTime">Seconds.</param>
public readonly struct UIAniVO(
    UICompInstance? compInstance, Vector2 startPos, Vector2 endPos, float lastTime, BaseDelegate<bool>? callback,
    EUIAniType aniType)
{
    /// <summary>How high the arc is, as a share of the screen's height.</summary>
    const float ArcHeight = 0.2f;

    readonly float startTime = App.Current.Clock.Time;

    public UIAniVO(
        UICompInstance? compInstance, float startScale, float endScale, float lastTime, BaseDelegate<bool>? callback)
        : this(compInstance, new Vector2(startScale), new Vector2(endScale), lastTime, callback, EUIAniType.LerpScale) { }

    public static UIAniVO Null => new(null, Vector2.Zero, Vector2.Zero, 0, null, EUIAniType.LerpPos);

    public EUIAniType AniType => aniType;

    public Vector2 FinalTarget => endPos;

    public UICompInstance? CompInstance => compInstance;

    public BaseDelegate<bool>? Callback => callback;

    float Elapsed => App.Current.Clock.Time - startTime;

    public bool IsInValue() => Elapsed <= lastTime;

    public Vector2 GetLerpValue()
    {
        var left = lastTime > 0 ? 1 - (Elapsed / lastTime) : 0;
        var share = 1 - (left * left);
        var value = Vector2.Lerp(startPos, endPos, Math.Clamp(share, 0, 1));
        if (aniType == EUIAniType.CurvePos) value.Y += MathF.Sin(share * MathF.PI) * App.Current.Screen.Height * ArcHeight;
        return value;
    }
}
