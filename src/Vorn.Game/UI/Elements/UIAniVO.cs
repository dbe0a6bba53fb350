using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

public enum EUIAniType
{
    LerpPos,

    /// <summary>Moves along an arc.</summary>
    CurvePos,
    LerpScale,
    LerpAlpha,
}

/// <summary>
/// An ease-out animation of a whole panel. The owner samples it every frame while <see cref="IsInValue"/> is true, and must
/// then stop: past the end, the curve runs backwards.
/// </summary>
/// <param name="lastTime">Duration in seconds.</param>
public readonly struct UIAniVO(
    UICompInstance? compInstance, Vector2 startPos, Vector2 endPos, float lastTime, BaseDelegate<bool>? callback,
    EUIAniType aniType)
{
    /// <summary>As a fraction of the screen height.</summary>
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
        var remaining = lastTime > 0 ? 1 - (Elapsed / lastTime) : 0;
        var eased = 1 - (remaining * remaining);
        var value = Vector2.Lerp(startPos, endPos, Math.Clamp(eased, 0, 1));
        if (aniType == EUIAniType.CurvePos) value.Y += MathF.Sin(eased * MathF.PI) * App.Current.Screen.Height * ArcHeight;
        return value;
    }
}
