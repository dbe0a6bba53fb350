/*
 * Checks the login stage from the opening of the login to the entry into a map. The constructor
 * creates the main camera and posts OPEN_LOGIN; AddMarkers then supplies the scene objects that
 * the stage waits for, and responses and messages may come before or after them. Positions shows
 * the outcome: the chosen role stands at the marker, and the others wait off stage. One short test
 * checks GuideDealer on its own.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class LoginStageTests : IDisposable
{
    static readonly Vector3 Marker = new(3, 0, 4), OffStage = new(-500);
    /// <summary>
    /// These two are shared by all tests and messages, so nothing may change them.
    /// </summary>
    static readonly AuthRoleInfo Mira = new() { id = 7, nick = "Mira", career = 1 }, Tom = new() { id = 8, nick = "Tom" };

    readonly MapStage stage = new();
    readonly Camera camera;

    public LoginStageTests()
    {
        // The camera is created and tagged before the login opens, so the stage can find it as the
        // main camera.
        camera = World.Create("camera").Add<Camera>();
        camera.Tag = Camera.MainTag;
        stage.Game.Watch(NoticeCommand.LoginStageSceneLoaded);
        Bus.PostCommand(NoticeCommand.OPEN_LOGIN);
    }

    static NotificationManager Bus => NotificationManager.Instance;

    World World => stage.Game.Stage.App.World;

    public void Dispose() => stage.Dispose();

    /// <summary>The response, then the expected session, the number of actors, and whether role creation opens.</summary>
    public static TheoryData<AuthRsp, string, int, bool> SignIns => new()
    {
        { new() { session = "new", rolelist = { Mira, Tom } }, "new", 2, false },
        { new() { session = "" }, "", 0, true },
        { new() { rolelist = { Mira } }, "old", 1, false },
        { new() { errCode = 1, session = "new" }, "old", 0, false },
    };

    [Theory]
    [MemberData(nameof(SignIns), DisableDiscoveryEnumeration = true)]
    public void Sign_in_stores_the_session_and_builds_the_roles(AuthRsp response, string session, int roles, bool create)
    {
        AddMarkers();
        UserDataManager.Instance.Session = "old";
        var isCreating = false;
        Bus.AddMessage(ENotificationInfo.randomCreateRoleCareer, (_, _) => isCreating = true);
        // The role list carries an error code and three roles. It must be ignored, so the number
        // of actors still comes from the first response.
        stage.Receive(response, new RoleListRsp { errCode = 15, rolelist = { Mira, Tom, Tom } });
        // A response without a session keeps the old one. One with an error changes nothing and
        // does not open role creation, although it brings no roles.
        Assert.Equal((session, roles, create), (UserDataManager.Instance.Session, Positions().Length, isCreating));
    }

    [Fact]
    public void Roles_and_a_choice_that_arrive_before_the_scene_are_applied_later()
    {
        stage.Receive(new AuthRsp { rolelist = { Mira } }, new RoleListRsp { rolelist = { Mira, Tom } });
        // The index arrives as a double and is cut to 1, which selects the second role; rounding
        // would give 2, past the end of the list.
        Bus.PostMessage(ENotificationInfo.selectroleani, 1.7);
        Assert.Empty(Positions());
        AddMarkers();
        // Two actors show that the later list has replaced the single role of the sign-in.
        Assert.Equal([OffStage, Marker], Positions());
        Assert.Equal(("campos", 30f), (camera.Transform.Parent?.Object.Name, camera.FieldOfView));

        Bus.PostMessage(ENotificationInfo.createroleani);
        Assert.Equal([OffStage, OffStage], Positions());
        Assert.Equal(12, StoryManager.Instance.StroyID);
    }

    [Fact]
    public void Reconnect_brings_the_roles_back_as_they_stood()
    {
        AddMarkers();
        stage.Receive(new AuthRsp { rolelist = { Mira, Tom } });
        Bus.PostMessage(ENotificationInfo.selectroleani, 1.0);
        stage.Reconnect();
        Assert.Equal([OffStage, Marker], Positions());

        // Role creation sends every role off stage, and a reconnect must not bring the earlier
        // choice back.
        Bus.PostMessage(ENotificationInfo.createroleani);
        stage.Reconnect();
        Assert.Equal([OffStage, OffStage], Positions());
    }

    [Theory]
    [InlineData(1, 0, false, false)]
    [InlineData(0, 0, true, false)]
    [InlineData(1, 1, true, true)]
    public void Stage_finishes_once_its_models_are_ready(int roles, int quickLogin, bool waitsForStory, bool keepsLoading)
    {
        AddMarkers();
        var response = new AuthRsp { quick_login = quickLogin };
        response.rolelist.AddRange(Enumerable.Repeat(Mira, roles));
        stage.Receive(response);
        Assert.Empty(stage.Game.Commands);
        // No model is loaded in this test, so each actor's pending request is withdrawn and the
        // actor is marked as created by hand.
        foreach (var actor in ActorManager.Instance.GetActorsByType(EActorType.LoginActor))
        {
            ActorManager.Instance.RemoveEntityCreateRequest(actor);
            actor.IsEntityCreated = true;
        }
        stage.Game.Step();
        // With one role and no quick login, the ready model is enough. Without roles, or with a
        // quick login, the stage also waits for the story model.
        Assert.Equal(waitsForStory, stage.Game.Commands.Count == 0);
        Bus.PostCommand(NoticeCommand.StoryModelLoaded);
        stage.Game.Step();
        // The loaded command is posted once in each case, so a story model that arrives after the
        // stage has finished must not repeat it.
        Assert.Single(stage.Game.Commands);
        Assert.Equal(keepsLoading, MainUpdate.Instance.IsShowLoading());
    }

    [Fact]
    public void Leaving_frees_the_camera_and_ends_the_handling_of_sign_ins()
    {
        AddMarkers();
        Bus.PostMessage(ENotificationInfo.selectroleani, 0.0);
        Assert.NotNull(camera.Transform.Parent);
        stage.Receive(new EnterGameRsp());
        stage.Enter(MapStage.Valley);
        // A sign-in that arrives after the map has been entered must find no handler, or it would
        // overwrite the session in use.
        stage.Receive(new AuthRsp { session = "late" });
        Assert.Null(camera.Transform.Parent);
        Assert.False(OCTreeManager.Instance.IsLoginStage);
        Assert.NotEqual("late", UserDataManager.Instance.Session);
    }

    [Fact]
    public void Guide_dealer_claims_only_its_own_nodes()
    {
        var dealer = new GuideDealer();
        dealer.Init(new CopyVOData { showGuideVOArray = [new() { id = 5 }, new() { id = 0 }] });
        // Node 6 has no record, and node 0 is refused although a record with that id exists.
        Assert.Equal([true, false, false], new[] { 5, 6, 0 }.Select(id => dealer.OnServerActiveNewNode(id, 0)));
        Assert.Equal((ETriggerType.ShowGuide, ETriggerType.None), (dealer.GetNodeTypeByID(5), dealer.GetNodeTypeByID(6)));
    }

    /// <summary>
    /// The order of the actors has to follow the role list, since the tests compare by position.
    /// </summary>
    static Vector3[] Positions() =>
        [.. ActorManager.Instance.GetActorsByType(EActorType.LoginActor).Select(static actor => actor.Pos)];

    void AddMarkers()
    {
        // Reuses the scene root if there is one, and otherwise creates it.
        var root = World.Create("prefab_xj", (World.Find("[Scene]") ?? World.Create("[Scene]")).Transform).Transform;
        World.Create("campos", root);
        World.Create("actorpos", root).Transform.Position = Marker;
        // The stage notices the markers only as time passes, so the roles appear during this step.
        stage.Game.Step(0.5);
    }
}
