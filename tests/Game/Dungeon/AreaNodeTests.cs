/*
 * Checks how the ground nodes of a dungeon restrict or report movement. Each test hands its node
 * records to DupDataManager through Init, then activates them, through ReallyStart or the dealer's
 * server calls, where the behaviour depends on it. Results are read from direct queries with
 * positions, or from the commands and posts that appear while MoveTo walks the player along the x
 * axis. The constructor subscribes to the wall and safe area commands first, so the commands list
 * holds their names in order of arrival.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

/// <summary>The nodes that divide the ground: walls, the same-side line, safe areas and snares.</summary>
public sealed class AreaNodeTests : IDisposable
{
    readonly ActorStage stage = new();
    readonly List<string> commands = [];

    public AreaNodeTests()
    {
        string[] names =
            [NoticeCommand.SendDestroyWall, NoticeCommand.IN_SAFE_AERA_CHANG_TYPE, NoticeCommand.OUT_SAFE_AERA_CHANG_TYPE];
        foreach (var name in names) NotificationManager.Instance.AddCommand(name, commands.Add);
        // The safe area and snare tests move this player, so it has to exist before they start.
        stage.AddPlayer();
    }

    static DupDataManager Nodes => DupDataManager.Instance;

    Actor Player => stage.Registry.Player!;

    public void Dispose() => stage.Dispose();

    // The wall runs along the x axis, faces north, and reaches 2 + 5 m to each side.
    [Theory]
    [InlineData(0, 5, 0, 1, 1)]
    [InlineData(0, 5, 0, 0.5, 1)]
    [InlineData(0, 5, 0, -3, 1)]
    [InlineData(0, -5, 0, -2, -2)]
    [InlineData(0, -5, 0, -1.9, 1)]
    [InlineData(0, -5, 0, 4, 1)]
    [InlineData(7.1, 5, 7.1, -3, -3)]
    [InlineData(7.1, 5, 6.9, -3, 1)]
    public void Wall_keeps_targets_on_its_front_side(float fromX, float fromZ, float toX, float toZ, float expectedZ)
    {
        // The direction has length 2 on purpose: the distances below hold only if it is
        // normalised.
        var walls = RaiseWalls(new BlockWallVO { id = 1, dir = new Vector2(0, 2), width = 4 });
        var (from, to) = (new Vector3(fromX, 0, fromZ), new Vector3(toX, 9, toZ));
        // Within its reach, the wall keeps a target at least 1 m in front of it. Someone who comes
        // from behind may stay there up to 2 m from the wall, so -2 is kept, while -1.9 is moved
        // to the front at 1. The target's height of 9 is kept. At x = 7.1 the move passes beside
        // the wall.
        Assert.Equal(0, Vector3.Distance(to with { Z = expectedZ }, Nodes.CheckBlockWallClampPos(from, to)), 0.001f);

        walls.OnServerFinishNode(1);
        Assert.Equal(to, Nodes.CheckBlockWallClampPos(from, to));
    }

    [Theory]
    [InlineData("1", 3.1f)]
    [InlineData("wide", 7.1f)]
    public void Constant_sets_how_far_a_wall_reaches_beyond_its_ends(string constant, float beyond)
    {
        stage.SetConstants((86101, constant));
        RaiseWalls(new BlockWallVO { id = 1, dir = Vector2.UnitY, width = 4 });
        // The reach is half the width plus the constant: 2 + 1 = 3 m, so x = 2.9 is held at 1 and
        // x = 3.1 passes. A constant that is not a number gives the default of 5 m, hence 6.9 and
        // 7.1.
        Assert.Equal([1, -3], ((float[])[beyond - 0.2f, beyond])
            .Select(static x => Nodes.CheckBlockWallClampPos(new Vector3(x, 0, 5), new Vector3(x, 0, -3)).Z));
    }

    [Fact]
    public void Each_standing_wall_has_one_strip_and_reports_its_fall_once()
    {
        var walls = RaiseWalls(
            new BlockWallVO { id = 1, position = new Vector3(3, 1, 4), dir = Vector2.UnitX, width = 6 },
            new BlockWallVO { id = 2, dir = Vector2.UnitY, width = 4 });
        // Wall 1 already stands, so this second activation must not raise another strip or add a
        // report.
        walls.OnServerActiveNewNode(1, 0);
        var (min, max) = App.Current.World.Find("BlockWall")!.Get<MeshRenderer>()!.Bounds;
        // A wall that faces x runs along z: half of its width 6 on each side of z = 4 gives 1 to
        // 7. The strip has no thickness and is 3 m high, from y = 1 to 4.
        Assert.Equal(0, Vector3.Distance(new Vector3(3, 1, 1), min) + Vector3.Distance(new Vector3(3, 4, 7), max), 0.01f);

        walls.OnServerFinishNode(2);
        walls.OnServerFinishNode(2);
        // Wall 2 has reported its fall once despite two calls; the second command comes from wall
        // 1, which falls when the nodes are destroyed.
        Nodes.Destroy();
        stage.Game.Step();
        Assert.Equal([NoticeCommand.SendDestroyWall, NoticeCommand.SendDestroyWall], commands);
        Assert.Null(App.Current.World.Find("BlockWall"));
    }

    [Fact]
    public void Only_the_first_same_side_line_counts_and_only_while_it_is_active()
    {
        Nodes.Init(new CopyVOData { sameSideVOArray = [new() { id = 1, dir = Vector2.UnitX * 3 }, new() { id = 2 }] });
        var line = Nodes.Find<SameSideDealer>()!;
        // The result is -1 while no line is active, 0 behind the line and 1 in front. Sides asks
        // at x = -1, 0 and 1, so the middle value shows that a point on the line counts as in
        // front.
        Assert.Equal([-1, -1, -1], Sides());
        Nodes.ReallyStart();
        // The second line is not claimed, so ending it returns false and leaves the first one
        // active.
        Assert.False(line.OnServerFinishNode(2));
        Assert.Equal([0, 1, 1], Sides());
        Assert.True(line.OnServerFinishNode(1));
        Assert.Equal([-1, -1, -1], Sides());
        Assert.True(line.OnServerActiveNewNode(1, 0));
        Assert.Equal([0, 1, 1], Sides());

        static int[] Sides() => [.. Enumerable.Range(-1, 3).Select(static x => Nodes.CheckIfSameSide(new Vector3(x, 5, 9)))];
    }

    [Theory]
    [InlineData(90, 2, 2.5, true)]
    [InlineData(90, 3.5, 1, false)]
    [InlineData(0, 4, 2, true)]
    [InlineData(30, 3.6, 0.1, true)]
    [InlineData(30, 3.6, 1.9, false)]
    public void Safe_area_is_turned_about_its_centre(float angle, float x, float z, bool isInside)
    {
        // The area spans 0 to 4 by 0 to 2, so its centre is (2, 1). Turned by 90 degrees it covers
        // x from 1 to 3 and z from -1 to 3, which takes in (2, 2.5) but not (3.5, 1). The two
        // cases at 30 degrees fix the direction of the turn: the long axis swings from +x towards
        // -z. The edge is inside and height is ignored.
        Nodes.Init(new CopyVOData { safeAreaVOArray = [new() { maxVector = new Vector2(4, 2), angle = angle }] });
        Player.Pos = new Vector3(x, 7, z);
        Assert.Equal(isInside, Nodes.CheckIfIsInRange(Player));
    }

    [Fact]
    public void Safe_area_reports_crossings_after_a_second_and_a_metre()
    {
        SafeAreaVO Strip(float from) => new() { minVector = new Vector2(from, -1), maxVector = new Vector2(from + 5, 1) };
        Nodes.Init(new CopyVOData { safeAreaVOArray = [Strip(0), Strip(5)] });
        Nodes.ReallyStart();
        // None of these moves is reported: 9.8 lies in the strip next to the first, and 10.5 is
        // outside but only 0.7 m further on.
        foreach (var x in (float[])[3, 9.8f, 10.5f]) MoveTo(x);
        Assert.Empty(commands);
        MoveTo(12);
        // Half a second after the last report is too soon. The next move stays at the same place
        // and brings the total to 1.1 s, which releases the report.
        MoveTo(3, seconds: 0.5);
        Assert.Equal([NoticeCommand.OUT_SAFE_AERA_CHANG_TYPE], commands);
        MoveTo(3, seconds: 0.6);
        Assert.Equal([NoticeCommand.OUT_SAFE_AERA_CHANG_TYPE, NoticeCommand.IN_SAFE_AERA_CHANG_TYPE], commands);
    }

    [Fact]
    public void Snares_report_each_entry_and_exit_with_their_node()
    {
        stage.Load(SnareTable.LoadData, new SnareECont_Assemble { snareEContList = { new() { id = 1, radius = 3 } } });
        Nodes.Init(new CopyVOData
        {
            snareVOArray =
            [
                // The table's radius replaces the record's, except for a row that is missing.
                new() { id = 5, snareId = 1, position = new Vector3(10, 0, 0), radius = 1 },
                new() { id = 7, snareId = 8, position = new Vector3(30, 0, 0), radius = 1 },
                new()
                {
                    id = 9, snareId = 1, snareType = 2,
                    posTopLeft = new(12, 0, 1), posTopRight = new(20, 0, 1),
                    posBottomLeft = new(12, 0, -1), posBottomRight = new(20, 0, -1),
                },
            ],
        });
        // The start itself posts an exit with node 0, before the player has entered anything.
        Assert.Equal(["OutOfSnareArea 0"], stage.Posts(Nodes.ReallyStart));
        (float X, string Posts)[] walk =
        [
            (7, "EnterSnareArea 5"), (12.5f, ""), (16, "OutOfSnareArea 5 EnterSnareArea 9"), (20, ""),
            (28, "OutOfSnareArea 9"), (30, "EnterSnareArea 7"),
        ];
        Assert.Equal(walk, walk.Select(step => (step.X, string.Join(' ', stage.Posts(() => MoveTo(step.X))))).ToArray());
        // The type id is the record's snareId, not its snareType. An unknown node gives 0 and the
        // x axis.
        Assert.Equal((1, 0, Vector2.UnitX), (Nodes.GetSnareTypeId(9), Nodes.GetSnareTypeId(4), Nodes.GetSnareDir(4)));
    }

    internal static BlockWallDealer RaiseWalls(params BlockWallVO[] walls)
    {
        Nodes.Init(new CopyVOData { blockWallArray = walls });
        var dealer = Nodes.Find<BlockWallDealer>()!;
        // The activation happens inside the assertion. Init alone raises no wall, and each id has
        // to be claimed by the dealer.
        Assert.All(walls, wall => Assert.True(dealer.OnServerActiveNewNode(wall.id, 0)));
        return dealer;
    }

    void MoveTo(float x, double seconds = 1.1)
    {
        Player.Pos = new Vector3(x, 1, 0);
        // Lets the time pass in 11 frames, 0.1 s each by default, and then runs one check by hand.
        // The default of 1.1 s exceeds the one-second interval between safe area reports.
        stage.Game.Step(seconds / 11, frames: 11);
        Nodes.Update();
    }
}
