namespace Vorn.UI;

/// <summary>Ids of touch areas that belong to no panel. The member names, not the values, are used as ids.</summary>
public enum EUITriggerEnum
{
    Joystrict = 0, // sic
    Touch3DScene = 1,
    SkillButton = 10,
    Tab = 21,
    AutoFight = 22,
    PlayerBattleState = 23,
    reliveLocal = 24,
    reliveBornPoint = 25,
}
