namespace Vorn.Core;

/// <summary>How the player gets the target within reach of the chosen skill.</summary>
public enum EDisType
{
    AttackDis,
    RushDis,
    MoveDis,

    /// <summary>There is no target that the skill may be used on.</summary>
    None,
}
