namespace Vorn.UI;

/// <summary>Ids of touch areas that no panel owns; the names are what counts.</summary>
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
