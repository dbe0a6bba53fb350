/*
 * Numbers the character states from 1, so a default value names none.
 */
namespace Vorn.Core;

public enum ECharactorStateECont // sic
{
    BornState = 1,
    IdleState,
    MoveState,
    HitState,
    DizzyState,
    SkillState,
    StoryState,
    DieState,
    CheerState,
    FunState,
    KnockState,
    StandState,
    NoneState,
}
