namespace Vorn.Core;

/// <summary>Stand-in: the local player's automatic battle.</summary>
public sealed class PlayerAIAgent : AIAgent
{
    public PlayerAIAgent(Actor actor) { }

    public void AiTriggerSkill(int groupIndex, int skillIndex) { }

    public bool IsAIActive => false;
}
