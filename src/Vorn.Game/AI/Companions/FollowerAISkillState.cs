namespace Vorn.Core;

/// <summary>
/// Repeats the companion's first skill motion while its owner casts. The motion is only for show: the server decides on the
/// damage. For the local player's companion the state also runs the cooldowns of the companion's skills.
/// </summary>
public class FollowerAISkillState() : FollowState(EAIState.Attack)
{
    /// <summary>In a robot duel the companion attacks from this many metres behind its owner.</summary>
    const float DuelDistance = 1.5f;

    float lastSkillCastTime;

    /// <summary>Null unless the owner was the local player when the state was created.</summary>
    public SkillCost? skillCost { get; private set; }

    private protected static SkillsOnPlayerManager Skills => SkillsOnPlayerManager.Instance;

    private protected virtual List<int> SkillIDs => Skills.SkillOnFollowers;

    private protected virtual bool AreSkillIDsDirty
    {
        get => Skills.isFollowerDataDirty;
        set => Skills.isFollowerDataDirty = value;
    }

    public override void Init(AISharedData sharedData)
    {
        base.Init(sharedData);
        InitSkills();
    }

    public override void DoInState()
    {
        if (Owner is not { ActStateControl: not null } owner || player is not { ActStateControl: { } control, Trans: not null })
        {
            return;
        }
        if (control.currentState != ECharactorStateECont.SkillState)
        {
            var isDuel = LevelManager.Instance.IsRobotDuel;
            CompanionAttack.Queue(player, isDuel ? owner.Pos - (owner.Facing * DuelDistance) : player.Pos, owner.SkillTarget);
        }
        DealPlayerFollowerUseSkill();
    }

    public override void Disable() => Reset();

    public override void Reset()
    {
        aiSharedData.toUseSkill = null;
        aiSharedData.targetID = 0;
    }

    public void InitSkills()
    {
        if (Owner is { IsUnderPlayControl: true }) (skillCost = new SkillCost()).Init(SkillIDs);
    }

    /// <summary>Starts the cooldown of one ready skill in each attack interval.</summary>
    public void DealPlayerFollowerUseSkill()
    {
        if (Owner is not { IsUnderPlayControl: true } || skillCost == null) return;
        if (AreSkillIDsDirty) skillCost.UpdateSkillsID(SkillIDs);
        AreSkillIDsDirty = false;
        if (IsPassSkillLastTime() && FindHighestPriority(SkillIDs) is not 0 and var id) CastSkillToServer(id);
    }

    private protected override EAIState JudgeInRange() => AttackIfOwnerCasts();

    bool IsPassSkillLastTime()
    {
        var speed = player.ActData.AttackSpeed / player.ActData.BaseAttackSpeed;
        return Now - lastSkillCastTime >= aiSharedData.attackTime / (speed == 0 ? 1 : speed);
    }

    /// <summary>Returns the first ready active skill with the highest index above 0, or 0.</summary>
    int FindHighestPriority(List<int> ids)
    {
        (int Id, long Index) best = (0, 0);
        foreach (var id in ids)
        {
            if (SkillTable.GetSkillSumByID(id) is { castype: 0 } row && row.index > best.Index && skillCost!.IsCDEnougth(id))
            {
                best = (id, row.index);
            }
        }
        return best.Id;
    }

    /// <summary>Despite the name, nothing is sent.</summary>
    void CastSkillToServer(int id)
    {
        if (Owner!.IsTelePort) return;
        lastSkillCastTime = Now;
        skillCost!.CostSkill(id);
    }
}
