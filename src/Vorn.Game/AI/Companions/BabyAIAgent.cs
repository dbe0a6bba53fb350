using System.Numerics;

namespace Vorn.Core;

/// <summary>Like a follower's agent, but a baby heads for a fixed side of its owner and has skills of its own.</summary>
public sealed class BabyAIAgent(Actor actor) : CompanionAIAgent(actor, new BabyAIMachine());

public sealed class BabyAIMachine : FightingCompanionAIMachine
{
    const int BaseRow = 1;

    public override void SetData()
    {
        base.SetData();
        sharedData.moveAngle = ReadBaseRow("followangle");
    }

    public override void InitState() => SetStates(new BabyAIIdleState(), new BabyAIMoveState(), new BabyAISkillState());

    private protected override float ReadBaseRow(string field) => DemonKidTable.getDemonKidBaseEContFloatByID(BaseRow, field);
}

public sealed class BabyAIIdleState : FollowIdleState
{
    private protected override EAIState JudgeInRange() => AttackIfOwnerCasts();
}

public sealed class BabyAIMoveState : FollowMoveState
{
    /// <summary>In degrees. The table's follow angle is not used.</summary>
    internal const float SideAngle = 45;

    private protected override EAIState JudgeInRange() => AttackIfOwnerCasts();

    private protected override Vector3 Side(Vector3 leader) => Owner!.SideAt(SideAngle);
}

public sealed class BabyAISkillState : FollowerAISkillState
{
    private protected override List<int> SkillIDs => Skills.SkillsOnBabys;

    private protected override bool AreSkillIDsDirty
    {
        get => Skills.isBabyDataDirty;
        set => Skills.isBabyDataDirty = value;
    }
}
