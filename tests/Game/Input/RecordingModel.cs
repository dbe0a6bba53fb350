/*
 * Stands in for a real input model and writes the calls it gets from PlayerIToAController into a
 * list of words. StartController builds a controller around it and returns it with an empty list.
 * Tests then drive the controller and compare Calls in order.
 */
using System.Numerics;
using Vorn.Core;

namespace Vorn.Game.Tests;

/// <summary>An online input model that only records what reaches it.</summary>
sealed class RecordingModel() : AbstractInput2Action(EPlayerInputModel.OnLineBattle)
{
    public List<string> Calls { get; } = [];

    /// <summary>Returns a controller whose current model is this one.</summary>
    public PlayerIToAController StartController()
    {
        // The frozen model is included so that tests can switch to Disable and back.
        var controller = new PlayerIToAController(() => [new FRZPlayerIToA(), this]);
        controller.ChangeModel(EPlayerInputModel.OnLineBattle);
        // Drops anything the change itself recorded.
        Calls.Clear();
        return controller;
    }

    public override void StartState() => Calls.Add("begin");

    public override void EndState() => Calls.Add("end");

    public override bool PressButtonDown(int index)
    {
        Calls.Add($"press {index}");
        // Reports the press as accepted, which a test reads back through the controller.
        return true;
    }

    /// <summary>
    /// Leaves no record, like the other empty methods below, so such calls do not show up in the
    /// compared lists.
    /// </summary>
    public override void HoldButton(int index, float passTime) { }

    public override void ReleaseButtonUp(int index) => Calls.Add($"release {index}");

    public override void PressJoystrick() => Calls.Add("start");

    public override void ReleaseJoystrick() => Calls.Add("stop");

    public override void MoveJoystrick(Vector2 dir) => Calls.Add($"move {dir.X},{dir.Y}");

    public override void ClickGround(Vector3 groundPos) { }

    public override void DoubleClickGround(Vector3 groundPos) { }

    public override void SelectActor(Actor? act) { }

    public override void TabButtonPress() { }

    public override bool AIButtonPress() => false;

    public override void Zoom(float delta) { }
}
