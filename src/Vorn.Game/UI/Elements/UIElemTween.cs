using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>
/// Leads an element evenly from one key to the next. Only the first stage plays. What was given no keys stays as it is.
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

    /// <summary>Gets true when it has ended.</summary>
    public BaseDelegate<bool>? CallBack { get; set; }

    public Vector3 Position => HasPosition ? Now(position!) : Vector3.Zero;

    public Vector3 Rotation => HasRotation ? Now(rotation!) : Vector3.Zero;

    public Vector3 LocalScale => HasLocalScale ? Now(localScale!) : Vector3.Zero;

    public Vector2 SizeDelta =>
        HasSizeDelta ? (sizeDelta![Stage] * (1 - Progress)) + (sizeDelta[Stage + 1] * Progress) : Vector2.Zero;

    public void Clear()
    {
        (SpentTime, Progress, IsEnd, CallBack) = (0, 0, true, null);
        HasPosition = HasSizeDelta = HasRotation = HasLocalScale = false;
        (totalTime, position, rotation, localScale, sizeDelta) = (null, null, null, null, null);
    }

    /// <param name="time">Seconds for each stage. It comes before the keys, of which there is one more.</param>
    public void SetTween(params float[] time) => (Stage, totalTime, SpentTime, IsEnd) = (0, time, 0, false);

    public void SetPosition(params Vector3[] pos)
    {
        if (CanTake(pos.Length)) (position, HasPosition) = (pos, true);
    }

    public void SetRotation(params Vector3[] rota)
    {
        if (CanTake(rota.Length)) (rotation, HasRotation) = (rota, true);
    }

    public void SetLocalScale(params Vector3[] scale)
    {
        if (CanTake(scale.Length)) (localScale, HasLocalScale) = (scale, true);
    }

    public void SetSizeDelta(params Vector2[] size)
    {
        if (CanTake(size.Length)) (sizeDelta, HasSizeDelta) = (size, true);
    }

    public void SpendTime(float deltaTime)
    {
        if (totalTime == null) return;
        SpentTime += deltaTime;
        IsEnd = SpentTime >= totalTime[Stage];
        Progress = IsEnd ? 1 : SpentTime / totalTime[Stage];
    }

    bool CanTake(int keys)
    {
        var fits = keys > totalTime?.Length;
        if (!fits) CustomDebug.LogError("[界面动画]请先设置时间，并使动画参数阶段数大于时间阶段数！");
        return fits;
    }

    Vector3 Now(Vector3[] keys) => (keys[Stage] * (1 - Progress)) + (keys[Stage + 1] * Progress);
}
