namespace Vorn.Core;

/// <summary>The cooldowns of one actor's skills. Each AI agent owns one.</summary>
public sealed class SkillCost
{
    /// <summary>All skills that the actor has had. A morph lacks some of them, but their cooldowns go on.</summary>
    readonly Dictionary<int, SkillInstance> known = [];

    /// <summary>The ids of the skills that the actor has now.</summary>
    int[] current = [];

    SkillInstance rushSkill = new(SkillInstance.manualRushSkillID);

    /// <summary>Replaces all skills, the rush included, with ready ones. Null changes nothing.</summary>
    public void Init(IReadOnlyList<int>? inputSkillIds)
    {
        if (inputSkillIds == null) return;
        known.Clear();
        rushSkill = new SkillInstance(SkillInstance.manualRushSkillID);
        UpdateSkillsID(inputSkillIds);
    }

    /// <inheritdoc cref="Init"/>
    public void UpdateData(IReadOnlyList<int>? inputSkillIds) => Init(inputSkillIds);

    /// <summary>Replaces the skills, but keeps the cooldowns of those that stay or return. Null changes nothing.</summary>
    public void UpdateSkillsID(IReadOnlyList<int>? ids)
    {
        if (ids == null) return;
        current = [.. ids];
        foreach (var id in current)
        {
            if (!known.ContainsKey(id)) known.Add(id, new SkillInstance(id));
        }
    }

    public SkillInstance? GetSkillByID(int id) => current.AsSpan().Contains(id) ? known[id] : null;

    public void CostSkill(int id) => GetSkillByID(id)?.CastSkill();

    /// <summary>Returns whether the skill is ready; false for an unknown skill.</summary>
    public bool IsCDEnougth(int id) => GetRemainCD(id) == 0; // sic

    /// <summary>Seconds; -1 for an unknown skill.</summary>
    public float GetRemainCD(int id) => GetSkillByID(id)?.GetRemainCD() ?? -1;

    /// <inheritdoc cref="GetRemainCD"/>
    public float GetMaxCD(int id) => GetSkillByID(id)?.MaxCD ?? -1;

    /// <summary>Makes every skill but the rush ready.</summary>
    public void ClearCD()
    {
        foreach (var skill in known.Values) skill.ResetCD();
    }

    /// <param name="canUseSkillTimeStamp">Server time in milliseconds.</param>
    public void SetSkillCDFromSrv(int id, long canUseSkillTimeStamp) =>
        known.GetValueOrDefault(id)?.SetCanUseSkillTimeStamp(canUseSkillTimeStamp);

    public bool CanUseRushSkill() => rushSkill.GetRemainCD() == 0;

    public void UseRushSkill() => rushSkill.CastSkill();
}
