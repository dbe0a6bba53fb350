/*
 * Reaches its object through Shared and keeps no fields, so the calls on it need no particular
 * order; among its methods only Destroy acts, telling Shared to forget the type.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Stand-in: the local player's skills and cooldowns.</summary>
public sealed class SkillsOnPlayerManager
{
    public static SkillsOnPlayerManager Instance => Shared.Of<SkillsOnPlayerManager>();

    public void Init() { }

    public void AnalyseAllAICanUseSkills() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<SkillsOnPlayerManager>();

    public void ChangeAIState(bool active, bool force) { }

    public void SetCDFromSrv(List<PSkillCd> cdList) { }

    public void ApplyCacheAIState() { }

    public void UpdateSkillsInTransState() { }
}
