using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: releases no hit ranges and shows no warning.</summary>
public sealed class BaseSkillRanges
{
    public BaseSkillRanges(Actor actor, bool needShowAlarm, List<SkillRangeVO>? skillRangeList, int groupID, int groupIndex) { }

    public void Start() { }

    public List<int>? OnProcess(float deltaTime) => null;

    public void End() { }

    public void Destroy() { }

    public void RefreshData(Actor actor) { }

    public void AddFX(BindArtEffectVO bindEffect) { }

    public void StartShowAlarm(Vector3 pos, Vector3 dir) { }
}
