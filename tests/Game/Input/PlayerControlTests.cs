/*
 * Checks player control on a connected map, from stick, tap and rush to the player's position and
 * the messages the server receives. ControlStage puts the player at (5, 1, -5) with a speed of 5
 * units a second and a rush speed of 10, and the expected distances follow from these. Most tests
 * call the shared controller, step the stage and compare both results. The first test uses a
 * RecordingModel, and the rush test drives its own OLPlayerIToA.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using static Vorn.Core.EPlayerInputModel;

namespace Vorn.Game.Tests;

public sealed class PlayerControlTests : IDisposable
{
    readonly ControlStage stage = new();

    static PlayerIToAController Controller => PlayerIToAController.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Model_is_ended_only_by_a_change_of_kind_and_a_stunned_player_stays_frozen()
    {
        var model = new RecordingModel();
        var controller = model.StartController();
        controller.OnPlayerEntityCreate();
        controller.ChangeModel((EPlayerInputModel)2);
        Assert.Equal(Disable, controller.LastInputModel);
        controller.ChangeModel(Disable);
        // The press is turned down under Disable, and the recorded calls show no "press 0".
        Assert.False(controller.PressButtonDown(0));

        stage.Player.ActData.SetActorPropValue(new PActorPropSet { fighterProp = new PFighterProp { dizzy = 0 } });
        // With dizzy at 0 the change back is held off, and both the current and the last model
        // stay as they were. The same call goes through once dizzy is -1.
        controller.ChangeToLastModel();
        Assert.Equal((Disable, OnLineBattle), (controller.CurrentPlayerInputModel, controller.LastInputModel));
        stage.Player.ActData.SetActorPropValue(new PActorPropSet { fighterProp = new PFighterProp { dizzy = -1 } });
        controller.ChangeToLastModel();
        Assert.True(controller.PressButtonDown(1));
        // Afterwards presses reach no model, and the model gets no "end" for it.
        controller.Destory();
        Assert.False(controller.PressButtonDown(2));
        Assert.Equal(["begin", "end", "begin", "press 1"], model.Calls);
    }

    [Fact]
    public void Stick_steers_relative_to_the_camera_and_its_release_reports_one_stop()
    {
        var camera = MainCamera();
        for (var frame = 0; frame < 30; frame++)
        {
            // Set on each frame, so that the direction holds whatever else moves the camera. The
            // downward part must drop out: stick up then means -X in the world.
            camera.Transform.Forward = new Vector3(-1, -1, 0);
            Controller.MoveJoystrick(Vector2.UnitY);
            stage.Step();
        }
        Assert.True(Controller.JoyStrickInWorldDir.Near(-Vector3.UnitX));
        Controller.ReleaseJoystrick(true);
        stage.Step(0.2f);
        // A second release must not send a second stop.
        Controller.ReleaseJoystrick(true);

        // 30 frames are 0.5 s, which at speed 5 makes 2.5 units.
        stage.Player.AssertAt(ControlStage.Start - new Vector3(2.5f, 0, 0), 0.2f);
        Assert.Single(stage.Sent<StartMoveReq>());
        // The stop must report the place where the player really stands.
        stage.Player.AssertAt(ProtobufTool.ChangePVector3ToVector3(Assert.Single(stage.Sent<StopMoveReq>()).pos!));
        Assert.Equal(Vector3.Zero, Controller.JoyStrickInWorldDir);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Tap_while_running_takes_effect_however_short_it_is(int framesHeld)
    {
        var goal = new Vector3(-5, 1, -5);
        Controller.ClickGround(ControlStage.NodePos);
        stage.Step(0.3f);
        Controller.PressJoystrick();
        // Rounded to whole frames; with 0 the press, the tap and the release fall into the same
        // frame.
        stage.Step(framesHeld / 60f);
        Controller.ClickGround(goal);
        // Comes after the tap and must not cancel it.
        Controller.ReleaseJoystrick(true);
        // The goal is about 10 units away, or 2 s of walking.
        stage.Step(3);

        stage.Player.AssertAt(goal);
        stage.Player.AssertAt(ProtobufTool.ChangePVector3ToVector3(stage.Sent<StartMoveReq>()[^1].des!));
    }

    [Fact]
    public void Player_off_the_mesh_can_walk_back()
    {
        stage.Player.Pos = new Vector3(5, 1, 15);
        Controller.ClickGround(ControlStage.NodePos);
        stage.Step(3);
        stage.Player.AssertAt(ControlStage.NodePos);
    }

    [Fact]
    public void Stick_released_by_a_frozen_player_stays_released()
    {
        MainCamera();
        Controller.MoveJoystrick(Vector2.UnitY);
        Assert.NotEqual(Vector3.Zero, Controller.JoyStrickInWorldDir);
        Controller.ChangeModel(Disable);
        // The release arrives while the Disable model is current, yet the direction must be
        // cleared for the model that returns.
        Controller.ReleaseJoystrick(true);
        Controller.ChangeToLastModel();
        Assert.Equal(Vector3.Zero, Controller.JoyStrickInWorldDir);
    }

    [Fact]
    public void Walk_that_goes_on_in_the_frame_of_a_stop_is_reported_again()
    {
        Controller.ClickGround(ControlStage.NodePos);
        stage.Step(0.3f);
        Controller.ReleaseJoystrick(true);
        // No step since the release: the server must still see start, stop, start, or it would
        // take the player as standing.
        Controller.ClickGround(ControlStage.NodePos);
        stage.Step(0.3f);
        Assert.Equal((2, 1), (stage.Sent<StartMoveReq>().Length, stage.Sent<StopMoveReq>().Length));
    }

    [Fact]
    public void Tap_without_a_ground_point_is_ignored()
    {
        // Neither the zero vector nor NaN counts as a ground point.
        Controller.ClickGround(Vector3.Zero);
        Controller.ClickGround(Vector3.NaN);
        stage.Step(0.5f);
        stage.Player.AssertAt(ControlStage.Start);
    }

    [Fact]
    public void Tapped_actor_is_approached_until_the_bodies_touch()
    {
        var other = stage.AddOtherPlayer(200, ControlStage.NodePos);
        other.ActData.Radius = stage.Player.ActData.Radius = 0.5f;
        Controller.SelectActor(other);
        stage.Step(3);
        // The radii add up to 1, so the player stops one unit short, at (5, 1, 4).
        stage.Player.AssertAt(ControlStage.NodePos - Vector3.UnitZ);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Rush_is_reported_once_and_only_played_while_teleporting(bool isTeleporting, int requests)
    {
        var model = new OLPlayerIToA();
        model.StartState();
        stage.Player.IsTelePort = isTeleporting;
        model.AddPlayerRushCommand(ControlStage.Start, new Vector3(0, 0, 5));
        // The rush covers 5 units at speed 10 in 0.5 s, from z = -5 to z = 0. The second argument
        // above is thus an offset, not a goal.
        stage.Step(0.6f);

        stage.Player.AssertAt(new Vector3(5, 1, 0));
        Assert.Equal(requests, stage.Sent<RushReq>().Count(static rush => rush is { uid: 0, speed: 10, des.z: 0 }));
        Assert.Empty(stage.Sent<StartMoveReq>());
    }

    Camera MainCamera()
    {
        // Reuses the current main camera if there is one, so that no second camera competes with
        // it.
        var camera = CamManager.Instance.MainCam ?? stage.Maps.Game.Stage.App.World.Create("camera").Add<Camera>();
        camera.Tag = Camera.MainTag;
        return camera;
    }
}
