/*
 * Takes Mira from the valley to the summit and back, and checks the map, name plates, line and
 * card on the way. The constructor joins, and GoToSummit finishes the tasks that open the portal
 * and walks into it. Travel counts as complete when WaitForStartRsp arrives, after which AssertOn
 * compares the client's managers and panels with the expected map. Stage and client are shared by
 * the helpers and belong to one test.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;
using Vorn.UI;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>The visit to the cross-server map, through the valley's second portal.</summary>
public sealed class JourneyTests : IDisposable
{
    /// <summary>
    /// The portals and the place beside them are points of the valley's map data. With tasks up to
    /// 4 finished the portal is still closed, with task 5 it is open.
    /// </summary>
    const int PortalToSummit = 22, PortalHome = 20, BesidePortal = 12, OpeningTask = 5;

    readonly WorldStage stage = new(static settings => settings with { Bots = 0, CreaturesWander = false });

    public JourneyTests() => Client = stage.Join("Mira");

    /// <summary>Owned by the stage.</summary>
    GameClient Client { get; }

    /// <summary>
    /// Contents of the active overhead texts to the left of x = 720; the others don't count as
    /// seen.
    /// </summary>
    static List<string> Texts => [.. OverHeadManager.Instance.PlayerHUDRoot.GetAll<Text>()
        .Where(static text => text.Object.ActiveInHierarchy && text.Transform.Position.X < 720)
        .Select(static text => text.Content)];

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Portal_stays_closed_until_the_duel_task_is_finished()
    {
        FinishTasks(OpeningTask - 1);
        WalkInto(PortalToSummit);

        Client.StepUntil(static () => App.Current.World.Roots.SelectMany(static root => root.Object.GetAll<Text>())
            .Any(static text => text.Content.Contains("Win on the Sword Terrace")));

        Assert.Empty(Client.Errors);
        // The walk tests only what the client does. These requests go straight to the server,
        // which must refuse the portal, and also a return from a visit that never began.
        var request = new TransPortalReq { portalId = PortalToSummit };
        Assert.NotEqual(0, Client.Await<TransPortalRsp>(() => Client.Send(request)).errCode);
        Assert.NotEqual(0, Client.Await<BackServerRsp>(() => Client.Send(new BackServerReq())).errCode);
        AssertOn(Valley);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Visit_shows_server_names_outlasts_a_cut_connection_and_ends_by_either_way_home(bool byPortal)
    {
        GoToSummit();
        // Snowsong stands here twice because two plates must show it. Both lists are sorted and
        // keep duplicates, so a missing or surplus plate fails.
        string[] plates = ["Snowsong", "Snowsong", "Tidewatch", "Pilgrim's Peak", "Cloudhome"];
        Assert.Equal(plates.Order(), Texts.Where(plates.Contains).Order());

        Client.CutAndReconnect();
        AssertOn(Summit);
        Assert.Equal(plates.Order(), Texts.Where(plates.Contains).Order());

        Client.Await<WaitForStartRsp>(() =>
        {
            if (byPortal) StaticModuleFunc.NavPos(StaticModuleFunc.GetMissionPos(PortalHome), null);
            else Client.Tap("abroad_card", "home");
        });
        AssertOn(Valley);
        Assert.DoesNotContain("Snowsong", Texts);
        // Either way home ends beside the portal to the summit, not where the visit was left.
        Assert.InRange(Vector3.Distance(StaticModuleFunc.GetMissionPos(BesidePortal), ActorManager.Instance.Player!.Pos), 0, 0.2);
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Line_that_is_chosen_abroad_stays_there()
    {
        GoToSummit();
        Client.Await<WaitForStartRsp>(() => Client.Send(new SwitchLineReq { index = 2 }));
        Assert.Equal("Line 2", Panels.Read("line_button", "line"));

        Client.Await<WaitForStartRsp>(() => Client.Tap("abroad_card", "home"));
        Assert.Equal("Line 1", Panels.Read("line_button", "line"));
    }

    /// <summary>
    /// The same client enters with a new role, which must start in the valley, and then with Mira,
    /// who must still be abroad.
    /// </summary>
    [Fact]
    public void Visit_belongs_to_the_role_and_not_to_the_client()
    {
        GoToSummit();
        var mira = stage.Server.Player("Mira").Role.Id;

        EnterAs(() => Client.CreateRole("Bo"));
        AssertOn(Valley);
        EnterAs(() => mira);
        AssertOn(Summit);
        Assert.Empty(Client.Errors);

        // The role is passed as a function because Bo may only be created once the role view is
        // open.
        void EnterAs(Func<long> role)
        {
            LuaManager.Instance.DoString("require('login/login').change_role()");
            Client.WaitForPanel("role_view");
            Client.EnterWorld(role());
        }
    }

    void GoToSummit()
    {
        FinishTasks(OpeningTask);
        Client.Await<WaitForStartRsp>(() => WalkInto(PortalToSummit));
        AssertOn(Summit);
    }

    /// <summary>
    /// Skips to the task after the last finished one, so 5 makes task 6 the current one. The change
    /// is made on the server, and the reconnect lets the client load it.
    /// </summary>
    void FinishTasks(int last)
    {
        stage.Simulation.SkipToTask(stage.Server.Player("Mira"), last + 1);
        Client.CutAndReconnect();
    }

    /// <summary>
    /// Only starts the walk. The caller waits for what the portal does, a refusal or a journey.
    /// </summary>
    void WalkInto(int portal)
    {
        Client.Await<TeleportPosRsp>(() => Client.Send(new TeleportReq { dupId = Valley, pointId = BesidePortal }));
        stage.Wait(0.5);
        StaticModuleFunc.NavPos(StaticModuleFunc.GetMissionPos(portal), null);
    }

    void AssertOn(int map)
    {
        stage.Wait(1);
        Assert.Equal(map, LevelManager.Instance.CurrentDupID);
        Assert.Equal((map == Valley, false), (CrossManager.Instance.IsInLocal(), CrossManager.Instance.IsInvadeState()));
        Assert.Equal(map == Summit, Panels.Shows("abroad_card", "home"));
    }
}
