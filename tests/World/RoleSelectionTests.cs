/*
 * Takes a client through creating, deleting, entering and leaving a role, while map changes, cut
 * connections and repeated clicks interfere. A test builds a WorldStage, which runs client and
 * server together, and gets its client either by Join, already in the world, or by Start and
 * SignIn, still at the role panels. It then acts through taps, Lua or the network and waits for a
 * panel or a response before it asserts. The static managers it reads hold the client's state, so
 * they are useful once the client has started.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.World.Tests;

public sealed class RoleSelectionTests
{
    [Theory]
    [InlineData("requested")]
    [InlineData("answered")]
    [InlineData("loading")]
    [InlineData("loaded")]
    public void Returning_to_role_selection_during_a_map_change_abandons_the_change(string moment)
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        var role = stage.Server.Player("Mira").Role.Id;
        var level = LevelManager.Instance;

        level.TryChangeToLevel(MapIds.Cave);
        if (moment == "answered") client.Network.Exchange();
        // Both later moments wait here for the change to begin. "loaded" then goes on until the
        // level waits for the server, while "requested" skips these steps and leaves at once.
        if (moment is "loading" or "loaded") stage.StepUntil(() => level.BeingChangeDup);
        if (moment == "loaded") stage.StepUntil(() => level.status == LevelManager.Status.WaitingServer);
        ChangeRole();

        // Gives a change that was not really abandoned five seconds to finish and show itself in
        // the level type, the loading screen or the actors.
        stage.Wait(5);
        Assert.Equal((EdupTypeECont.Guide, false), (level.CurDupType, MainUpdate.Instance.IsShowLoading()));
        Assert.Equal(EActorType.LoginActor, Assert.Single(ActorManager.Instance.GetAllActor()).ActData!.ActorType);
        client.WaitForPanel("role_view");
        client.EnterWorld(role);
        Assert.True(level.IsRunning);
        // Compares with the server's map instead of a fixed id, because the request may or may not
        // have reached the server before the role left.
        Assert.Equal(stage.Server.Player("Mira").Visit!.Character.Map.Id, level.CurrentDupID);
        Assert.Empty(client.Errors);
    }

    [Fact]
    public void Role_returns_to_the_world_if_a_lost_connection_swallowed_its_request_to_leave()
    {
        using var stage = new WorldStage();
        var client = stage.Join("Mira");
        var map = LevelManager.Instance.CurrentDupID;
        client.Network.Cut(serverNotices: false);

        client.Await<WaitForStartRsp>(ChangeRole);
        Assert.Equal((map, true), (LevelManager.Instance.CurrentDupID, LevelManager.Instance.IsRunning));
        Assert.Empty(client.Errors);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Request_is_repeated_if_a_lost_connection_swallowed_it_or_its_response(bool reachesServer)
    {
        using var stage = new WorldStage();
        var client = stage.Start();
        client.SignIn("Mira");
        client.Run(static () => Panels.Element("create_view", "nick")!.Object.Get<InputField>()!.Content = "Mira");
        Lose("create_view", "create");
        client.WaitForPanel("role_view");
        Assert.Equal(("Mira", ""), (Panels.Read("role_view", "nick"), Panels.Read("role_view", "notice")));

        client.Tap("role_view", "delete");
        client.WaitForPanel("msg_tip");
        Lose("msg_tip", "ok_btn");
        client.WaitForPanel("create_view");

        client.CreateRole("Bo");
        client.WaitForPanel("role_view");
        client.Await<WaitForStartRsp>(() => Lose("role_view", "enter"));
        Assert.True(LevelManager.Instance.IsRunning);
        Assert.Empty(client.Errors);

        void Lose(string panel, string button)
        {
            client.Network.Delay = TimeSpan.FromSeconds(0.4);
            client.Tap(panel, button);
            // With a delay of 0.4 s, a wait of 0.2 s cuts while the request is still under way.
            // After 0.6 s the request has arrived and its response is under way.
            stage.Wait(reachesServer ? 0.6 : 0.2);
            client.Network.Cut(serverNotices: false);
            client.Network.Delay = TimeSpan.Zero;
            // As after a long pause; otherwise the client would first wait for heartbeats.
            NetworkStateManager.Instance.TryReconnect();
        }
    }

    [Fact]
    public void Double_click_creates_one_role_and_does_nothing_else()
    {
        using var stage = new WorldStage();
        var client = stage.Start();
        client.SignIn("Mira");
        client.Run(static () => Panels.Element("create_view", "nick")!.Object.Get<InputField>()!.Content = "Mira");
        // Taken once, so that the later clicks hit the same spot even after role_view has replaced
        // the panel.
        var button = Panels.Bounds("create_view", "create").Center;
        for (var click = 0; click < 3; click++)
        {
            client.Tap(button.X, button.Y);
            stage.Wait(0.2);
        }
        client.WaitForPanel("role_view");
        Assert.Equal(("Mira", ""), (Panels.Read("role_view", "nick"), Panels.Read("role_view", "notice")));
        // A tap on delete opens msg_tip, so its absence shows that no late click set off a
        // deletion.
        Assert.False(Panels.Shows("msg_tip", "ok_btn"));
    }

    [Fact]
    public void Notice_about_a_refused_name_goes_when_the_name_changes()
    {
        using var stage = new WorldStage();
        var client = stage.Start();
        client.SignIn("Mira");
        client.Await<CreateRoleRsp>(() => Create("<>"));
        Assert.Equal("Names can contain only letters and digits.", Panels.Read("create_view", "notice"));

        client.Await<CreateNickRsp>(() => client.Tap("create_view", "dice"));
        stage.Step();
        Assert.Equal("", Panels.Read("create_view", "notice"));

        void Create(string name)
        {
            Panels.Element("create_view", "nick")!.Object.Get<InputField>()!.Content = name;
            client.Tap("create_view", "create");
        }
    }

    /// <summary>
    /// Calls the script directly, as no button can be tapped while a map loads. The Lua runtime
    /// must exist, so a client has to be started first.
    /// </summary>
    static void ChangeRole() => LuaManager.Instance.Runtime!.Run("require('login/login').change_role()", "test");
}
