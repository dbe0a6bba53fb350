using CusProtobuf;

namespace Vorn.Server;

/// <summary>What all creatures of one career or one monster row have in common.</summary>
/// <param name="Speed">In metres per second.</param>
/// <param name="Skills">The basic attack first.</param>
abstract record CreatureKind(float Speed, float Radius, Growth Life, Growth Attack, Skill[] Skills);

/// <summary>The tables' speeds are in hundredths.</summary>
sealed record Career(CharactorBaseInfoECont Row, ModelInfoECont Model, CareerRule Rule, Skill[] Skills)
    : CreatureKind(Row.movespeed / 100f, Model.width, Rule.Life, Rule.Attack, Skills)
{
    public float RushSpeed => Row.autospeed / 100f;
}

sealed record MonsterKind(MonsterEContCS Row, ModelInfoECont Model, MonsterRule Rule, Skill[] Skills)
    : CreatureKind(Model.speed / 100f, Model.width, Rule.Life, Rule.Attack, Skills)
{
    const int BossType = 3;

    public bool IsBoss => Row.type == BossType;
}
