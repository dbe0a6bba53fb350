using System.Runtime.CompilerServices;

namespace Vorn.Core;

/// <summary>Draws the area warnings. Finished warnings are pooled with their meshes, for the next cast of the skill.</summary>
public sealed class AlarmManager
{
    /// <summary>The fraction of a shape's depth that is added to its far edge.</summary>
    public const float sizeScale = 0.14798206f;

    /// <summary>A warning ends when it has been drawn with at least this fill.</summary>
    const float FinalFill = 0.99f;

    readonly List<SkillAlarmIns> runningAlarmList = [], toDeleteAlarmList = [], alarmPool = [];
    bool isInitialized;

    public static AlarmManager Instance => Shared.Of<AlarmManager>();

    public void Init() => isInitialized = true;

    /// <summary>Ignored before <see cref="Init"/>, and for a request without a shape.</summary>
    public void AddAlarmTask(ShowAlarmRequest request)
    {
        if (isInitialized && GetInsFromReq(request) is { } warning) runningAlarmList.Add(warning);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        foreach (var warning in runningAlarmList)
        {
            if (warning.IsCancelled || warning.DrawAlarm() >= FinalFill) toDeleteAlarmList.Add(warning);
        }
        foreach (var warning in toDeleteAlarmList)
        {
            warning.Caster = null;
            alarmPool.Add(warning);
            runningAlarmList.Remove(warning);
        }
        toDeleteAlarmList.Clear();
    }

    public void Reset() => DestroyAllAlarms();

    public void Destroy()
    {
        DestroyAllAlarms();
        isInitialized = false;
        Shared.Forget<AlarmManager>();
    }

    public void DestroyAllAlarms()
    {
        foreach (var warning in runningAlarmList.Concat(alarmPool)) warning.Destroy();
        runningAlarmList.Clear();
        toDeleteAlarmList.Clear();
        alarmPool.Clear();
    }

    static SkillAlarmIns? ChangeReqToVO(ShowAlarmRequest shape) => shape.theAlarmType switch
    {
        EAlarmType.square => new SquareSkillAlarmIns(shape),
        EAlarmType.fan => new FanSkillAlarmIns(shape),
        EAlarmType.circle => new CircleSkillAlarmIns(shape),
        _ => null,
    };

    SkillAlarmIns? GetInsFromReq(ShowAlarmRequest request)
    {
        var inner = Math.Max(0, request.miniDis);
        var shape = request with { miniDis = inner, maxDis = request.maxDis + ((request.maxDis - inner) * sizeScale) };
        return TryGetFromPool(shape) ?? ChangeReqToVO(shape);
    }

    SkillAlarmIns? TryGetFromPool(ShowAlarmRequest shape)
    {
        foreach (var warning in alarmPool)
        {
            if (!warning.Matches(shape)) continue;
            alarmPool.Remove(warning);
            warning.pos = shape.pos;
            warning.dir = shape.dir;
            warning.Caster = shape.caster;
            warning.Reused();
            return warning;
        }
        return null;
    }
}
