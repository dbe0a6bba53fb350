/*
 * Keeps the running shakes and sums their curves into one camera offset. CamManager adds shakes
 * and calls Advance in its late update; that call also expires them, so a shake ends even in a
 * mode that ignores the offset.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The running camera shakes, which add up to one offset per frame.</summary>
sealed class CameraShakes
{
    readonly List<CamShakeData> shakeDataList = [];

    public void Add(in CamShakeData shake) => shakeDataList.Add(shake);

    public void Clear() => shakeDataList.Clear();

    /// <summary>Returns the summed world-space offset and drops the finished shakes, which still count this once.</summary>
    public Vector3 Advance(float now, Quaternion cameraRotation)
    {
        var sum = Vector3.Zero;
        var kept = 0;
        for (var i = 0; i < shakeDataList.Count; i++)
        {
            var shake = shakeDataList[i];
            sum += AnalyseOffset(shake, now, cameraRotation);
            // Moves the kept shakes to the front in their order. The write index never passes the
            // read index, so no unread shake is overwritten.
            if (!IsShakeDataFinish(shake, now)) shakeDataList[kept++] = shake;
        }
        shakeDataList.RemoveRange(kept, shakeDataList.Count - kept);
        return sum;
    }

    static Vector3 AnalyseOffset(in CamShakeData shake, float now, Quaternion cameraRotation)
    {
        var elapsed = now - shake.startTime;
        var offset = new Vector3(Sample(shake.xCurve), Sample(shake.yCurve), Sample(shake.zCurve)) * shake.strongValue;
        return shake.localByCamera ? Vector3.Transform(offset, cameraRotation) : offset;

        // A missing curve leaves its axis still.
        float Sample(AnimationCurve? curve) => curve?.Evaluate(elapsed) ?? 0;
    }

    /// <summary>
    /// A shake started at 10 for 0.5 seconds finishes in the first frame at or after 10.5.
    /// </summary>
    static bool IsShakeDataFinish(in CamShakeData shake, float now) => now >= shake.startTime + shake.lastTime;
}
