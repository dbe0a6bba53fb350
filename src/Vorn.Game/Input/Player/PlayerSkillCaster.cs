namespace Vorn.Core;

/// <summary>Stand-in: aims the player's skill, sends the request and queues the motion.</summary>
public sealed class PlayerSkillCaster
{
    public void Cast(Actor player, int groupIndex, int skillIndex) { }
}
