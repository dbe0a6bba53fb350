using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The camera-shake track of a motion. Each entry fires once per start, and a fired shake outlives the motion.</summary>
public sealed class BaseCamShake
{
    /// <summary>Another actor's shake fades to nothing at this many metres from the local player.</summary>
    const float maxShakeDis = 15;

    CamShakeInstance[] camShakeArray;
    Actor? actor;
    float passTime;
    bool isRunning;

    public BaseCamShake(Actor actor, List<CamShakeVO>? camShakeList)
    {
        this.actor = actor;
        camShakeArray = [.. (camShakeList ?? []).Select(static shake => new CamShakeInstance(shake))];
    }

    public void RefreshData(Actor actor) => this.actor = actor;

    public void Start()
    {
        passTime = 0;
        isRunning = true;
        foreach (ref var entry in camShakeArray.AsSpan()) entry.isUsed = false;
    }

    /// <param name="skillIDArray">The skill effects that the hit ranges released in this step.</param>
    public void OnProcess(float deltaTime, List<int>? skillIDArray)
    {
        if (!isRunning) return;
        passTime += deltaTime;
        foreach (ref var entry in camShakeArray.AsSpan())
        {
            if (entry.isUsed || !TrackTrigger.IsDue(entry.belongSkillID, entry.delayTime, skillIDArray, passTime)) continue;
            entry.isUsed = true;
            CamManager.Instance.SendShakeInstance(new CamShakeData
            {
                startTime = App.Current.Clock.Time,
                xCurve = entry.xCurve,
                yCurve = entry.yCurve,
                zCurve = entry.zCurve,
                localByCamera = entry.localByCamera,
                strongValue = GetStrongValue(),
                lastTime = entry.lastTime,
            });
        }
    }

    public void End() => isRunning = false;

    public void Destroy()
    {
        isRunning = false;
        camShakeArray = [];
        actor = null;
    }

    float GetStrongValue()
    {
        if (actor is { IsUnderPlayControl: true }) return 1;
        if (actor == null || ActorManager.Instance.Player is not { } player) return 0;
        return Math.Max(0, maxShakeDis - Vector3.Distance(player.Pos, actor.Pos)) / maxShakeDis;
    }
}

/// <summary>One entry of a camera-shake track. The fields mean the same as in <see cref="CamShakeVO"/>.</summary>
public struct CamShakeInstance(CamShakeVO shake)
{
    public int id = shake.id, belongSkillID = shake.belongskillID;
    public float delayTime = shake.delayTime;
    public AnimationCurve? xCurve = shake.xCurve, yCurve = shake.yCurve, zCurve = shake.zCurve;
    public bool localByCamera = shake.localByCamera;

    /// <summary>Seconds until the longest curve ends.</summary>
    public float lastTime = GetLastTime(shake.xCurve, shake.yCurve, shake.zCurve);

    /// <summary>The entry has fired since the track started.</summary>
    public bool isUsed;

    static float GetLastTime(params ReadOnlySpan<AnimationCurve?> curves)
    {
        var latest = 0f;
        foreach (var curve in curves) latest = Math.Max(latest, curve?.EndTime ?? 0);
        return latest;
    }
}
