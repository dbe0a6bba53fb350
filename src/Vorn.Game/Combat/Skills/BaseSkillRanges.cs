using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// The hit track of a motion. It queues a hit check for each range that is due, reports the released ranges to the other tracks
/// and shows the area warning.
/// </summary>
public sealed class BaseSkillRanges
{
    readonly List<int> returnRangeList = [];

    /// <summary>Lacks the position and the direction. Its distances are 0 if the motion shows no warning.</summary>
    readonly ShowAlarmRequest showAlarmRequest;

    RunningSkillRange[] runningSkillRangeArray;
    Actor? actor;
    BindArtEffectVO hurtEffect;
    float passTime;
    bool isRunning;

    /// <param name="groupID">Only names the motion in the log, like <paramref name="groupIndex"/>.</param>
    public BaseSkillRanges(Actor actor, bool needShowAlarm, List<SkillRangeVO>? skillRangeList, int groupID, int groupIndex)
    {
        this.actor = actor;
        runningSkillRangeArray = [.. (skillRangeList ?? []).Select(Prepare)];
        if (needShowAlarm && runningSkillRangeArray.Length > 0)
        {
            showAlarmRequest = AnalyseAlarm(runningSkillRangeArray.MinBy(static range => range.FirstCastTime));
        }

        RunningSkillRange Prepare(SkillRangeVO range)
        {
            var (id, row) = (range.skillRangeVOID, SkillTable.GetSkillRangeByID(range.skillRangeVOID));
            if (row == null) CustomDebug.Log($"找不到技能效果:{id},EntityID:{actor.EntityID},groupID:{groupID},groupIndex:{groupIndex}");
            return new RunningSkillRange { rangevo = range, skillEffectECont = row };
        }
    }

    public void Start()
    {
        passTime = 0;
        isRunning = runningSkillRangeArray.Length > 0;
        foreach (ref var range in runningSkillRangeArray.AsSpan()) range.castedTimes = 0;
    }

    /// <summary>Releases each range at most once. A range that fails its chance roll stays due and rolls again.</summary>
    /// <returns>The ids of the released skill effects, valid until the next step; null while the ranges don't run.</returns>
    public List<int>? OnProcess(float deltaTime)
    {
        if (!isRunning) return null;
        returnRangeList.Clear();
        foreach (ref var range in runningSkillRangeArray.AsSpan())
        {
            if (!range.IsDue(passTime) || !PassesRoll(range)) continue;
            CreateCatch(ref range);
            returnRangeList.Add(range.SkillEffectID);
        }
        passTime += deltaTime;
        return returnRangeList;
    }

    public void End()
    {
        returnRangeList.Clear();
        isRunning = false;
    }

    public void Destroy()
    {
        End();
        runningSkillRangeArray = [];
        actor = null;
    }

    public void RefreshData(Actor actor) => this.actor = actor;

    /// <summary>Sets the effect to show on the targets.</summary>
    public void AddFX(BindArtEffectVO bindEffect) => hurtEffect = bindEffect;

    /// <param name="pos">Zero for the caster's position and facing.</param>
    public void StartShowAlarm(Vector3 pos, Vector3 dir)
    {
        if (showAlarmRequest.maxDis <= 0 || actor == null) return;
        if (pos.Near(Vector3.Zero))
        {
            pos = actor.Pos;
            dir = actor.ToFaceDir;
        }
        AlarmManager.Instance.AddAlarmTask(showAlarmRequest with { pos = pos, dir = dir.Horizontal(), caster = actor });
    }

    /// <summary>The warning lasts until the range's first release.</summary>
    static ShowAlarmRequest AnalyseAlarm(RunningSkillRange range) => range.skillEffectECont is not { } row ? default : new()
    {
        theAlarmType = row.Shape switch
        {
            ESkillRangeType.Fan => EAlarmType.fan,
            ESkillRangeType.Square => EAlarmType.square,
            _ => EAlarmType.circle,
        },
        miniDis = row.minDis,
        maxDis = row.maxDis,
        width = row.width,
        lastTime = range.FirstCastTime,
    };

    /// <summary>A child range always passes, but its root's roll still advances the sequence that all clients share.</summary>
    bool PassesRoll(in RunningSkillRange range)
    {
        if (range.parentID == 0) return range.randomValue >= Help.GetRandomByTime();
        if (LeadsToRoot(range.parentID)) _ = Help.GetRandomByTime();
        return true;
    }

    /// <summary>Returns false if a parent is not one of this motion's ranges, or if the parents form a cycle.</summary>
    bool LeadsToRoot(uint parentID)
    {
        for (var depth = 0; parentID != 0 && depth < runningSkillRangeArray.Length; depth++)
        {
            foreach (var range in runningSkillRangeArray)
            {
                if (range.SkillEffectID != parentID) continue;
                parentID = range.parentID;
                break;
            }
        }
        return parentID == 0;
    }

    void CreateCatch(ref RunningSkillRange range)
    {
        if (actor == null) return;
        SimulateCatchManager.Instance.CastCatch(new CatchVO
        {
            casterID = actor.GUID,
            castTime = App.Current.Clock.Time,
            skillRange = range.skillEffectECont,
            artFX = hurtEffect,
        });
        range.castedTimes++;
    }
}
