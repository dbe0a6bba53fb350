/*
 * Swallows input while the controller has the Disable model current. The two handlers that return
 * a result answer false and the other event handlers have empty bodies, so no command is queued
 * from here. Starting still looks up the player; ending has nothing to undo, since no handler here
 * changes state.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>The input model of a frozen player: it ignores every event.</summary>
public sealed class FRZPlayerIToA() : AbstractInput2Action(EPlayerInputModel.Disable)
{
    public override void StartState() => FindPlayer();

    public override void EndState() { }

    public override bool PressButtonDown(int index) => false;

    public override void HoldButton(int index, float passTime) { }

    public override void ReleaseButtonUp(int index) { }

    public override void PressJoystrick() { }

    public override void ReleaseJoystrick() { }

    public override void MoveJoystrick(Vector2 dir) { }

    public override void ClickGround(Vector3 groundPos) { }

    public override void DoubleClickGround(Vector3 groundPos) { }

    public override void SelectActor(Actor? act) { }

    public override void TabButtonPress() { }

    public override bool AIButtonPress() => false;

    public override void Zoom(float delta) { }
}
