/*
 * Holds the keys and the clock of a transform animation and computes the blended values on demand,
 * leaving their use to the caller. SetTween has to come first, because the key setters check their
 * arrays against its stage times. SpendTime then advances Progress, which the value properties
 * combine with Stage to blend two neighbouring keys. It only raises IsEnd and does not invoke
 * CallBack.
 */
using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>
/// Interpolates an element's transform linearly between keys. Only the first stage plays. Properties without keys are untouched.
/// </summary>
public sealed class UIElemTween
{
    float[]? totalTime;
    Vector3[]? position, rotation, localScale;
    Vector2[]? sizeDelta;

    public bool IsEnd { get; set; }

    public bool HasPosition { get; set; }

    public bool HasSizeDelta { get; set; }

    public bool HasRotation { get; set; }

    public bool HasLocalScale { get; set; }

    /// <summary>Seconds.</summary>
    public float SpentTime { get; set; }

    /// <summary>From 0 to 1.</summary>
    public float Progress { get; set; }

    public int Stage { get; set; }

    /// <summary>Called with true when the tween ends.</summary>
    public BaseDelegate<bool>? CallBack { get; set; }

    /// <summary>
    /// Without keys this is zero rather than the element's current value, so HasPosition must be
    /// checked before applying it.
    /// </summary>
    public Vector3 Position => HasPosition ? Interpolate(position!) : Vector3.Zero;

    public Vector3 Rotation => HasRotation ? Interpolate(rotation!) : Vector3.Zero;

    public Vector3 LocalScale => HasLocalScale ? Interpolate(localScale!) : Vector3.Zero;

    public Vector2 SizeDelta =>
        HasSizeDelta ? (sizeDelta![Stage] * (1 - Progress)) + (sizeDelta[Stage + 1] * Progress) : Vector2.Zero;

    /// <summary>
    /// Dropping the times turns SpendTime into a no-op and makes the key setters reject their input
    /// until the next SetTween.
    /// </summary>
    public void Clear()
    {
        SpentTime = 0;
        Progress = 0;
        IsEnd = true;
        CallBack = null;

        HasPosition = HasSizeDelta = HasRotation = HasLocalScale = false;
        totalTime = null;
        position = null;
        rotation = null;
        localScale = null;
        sizeDelta = null;
    }

    /// <param name="time">Seconds per stage. Set this before the keys; each property needs one more key than stages.</param>
    public void SetTween(params float[] time)
    {
        Stage = 0;
        totalTime = time;
        SpentTime = 0;
        IsEnd = false;
    }

    public void SetPosition(params Vector3[] pos)
    {
        if (ValidateKeyCount(pos.Length))
        {
            // The array itself is kept, so changing its items later alters the running tween.
            position = pos;
            HasPosition = true;
        }
    }

    public void SetRotation(params Vector3[] rota)
    {
        if (ValidateKeyCount(rota.Length))
        {
            rotation = rota;
            HasRotation = true;
        }
    }

    public void SetLocalScale(params Vector3[] scale)
    {
        if (ValidateKeyCount(scale.Length))
        {
            localScale = scale;
            HasLocalScale = true;
        }
    }

    public void SetSizeDelta(params Vector2[] size)
    {
        if (ValidateKeyCount(size.Length))
        {
            sizeDelta = size;
            HasSizeDelta = true;
        }
    }

    public void SpendTime(float deltaTime)
    {
        if (totalTime == null) return;
        SpentTime += deltaTime;
        // Testing for the end first keeps a zero duration out of the division and caps Progress at
        // 1. In a stage of 0.5 s, 0.2 s spent gives 0.4 and 0.6 s gives 1.
        IsEnd = SpentTime >= totalTime[Stage];
        Progress = IsEnd ? 1 : SpentTime / totalTime[Stage];
    }

    bool ValidateKeyCount(int keys)
    {
        // Interpolation reads key Stage + 1, so one stage needs two keys. Before SetTween the
        // length is null, which makes the comparison false.
        var fits = keys > totalTime?.Length;
        if (!fits) CustomDebug.LogError("[界面动画]请先设置时间，并使动画参数阶段数大于时间阶段数！");
        return fits;
    }

    Vector3 Interpolate(Vector3[] keys) => (keys[Stage] * (1 - Progress)) + (keys[Stage + 1] * Progress);
}
