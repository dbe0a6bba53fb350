/*
 * Takes an NPC's actor, clicks and move orders without acting on them.
 */
namespace Vorn.Core;

/// <summary>Stand-in: moves an NPC.</summary>
public sealed class NPCAIAgent : AIAgent
{
    public NPCAIAgent(Actor actor) { }

    public void OnClick() { }

    public void ChangeNpcMove(NPCMoveVO move) { }
}
