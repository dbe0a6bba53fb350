/*
 * Checks tables whose lookups depend on game state or change it: the loading image, the
 * auto-battle path, the notch height and the start-up with a broken optional table. Each test puts
 * rows into the stage's package, loads them through the wrapper and sets the state, such as the
 * current dungeon or level, before it asks. The last test reaches a table and a record from a
 * script.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Game.Tests;

/// <summary>Tables with stateful lookups or side effects.</summary>
public sealed class TableUseTests : IDisposable
{
    readonly TableStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Loading_images_rotate()
    {
        // Every image id gets a text except 9, whose text is empty, so a dungeon that lists only
        // image 9 counts as having none.
        Shared.Of<ScriptTables>().Rows = static (_, id) =>
        {
            var field = new TableDataReq();
            field.SetStringData("img_cn_a", id == 9 ? "" : $"image {id}");
            return [field];
        };
        stage.Put(new LoadingECont_Assemble
        {
            loadingEContList =
            {
                new() { loadingImg = 1, dup = "[7,8]" }, new() { loadingImg = 2, dup = "[8]" },
                new() { loadingImg = 1, dup = "[8,x]" }, new() { loadingImg = 9, dup = "[5]" },
                new() { loadingImg = 3, lvl = "[10,20]" }, new() { loadingImg = 4, lvl = "[20,30]" },
                new() { loadingImg = 5, lvl = "[1,2,3]" },
            },
        });
        // Before the table is loaded there is no image to choose.
        Assert.Null(LoadingTable.FindNextLoadingImg());
        stage.Load(LoadingTable.LoadData);
        Assert.Equal(["image 1", "image 1", "image 2", "image 1", "image 2"], new[] { 7, 7, 8, 8, 8 }.Select(NextIn));
        // A dungeon without its own loading image uses one for the player's level.
        UserDataManager.Instance.Level = 20;
        // Dungeon 5 has only the empty image 9 and dungeon 6 has no row, so both fall back to the
        // level. Level 20 lies in [10,20] and in [20,30], because both ends count. Sorting leaves
        // the order of the two images open.
        Assert.Equal(["image 3", "image 4"], new[] { 5, 6, 5, 6 }.Select(NextIn).Distinct().Order());
        UserDataManager.Instance.Level = 2;
        // The cell [1,2,3] is no range, as it has three numbers, so image 5 is not used for level
        // 2.
        Assert.Null(NextIn(5));

        static string? NextIn(int dungeon)
        {
            // The lookup takes no argument and reads the dungeon from LevelManager. Dungeon 8
            // lists image 1 twice, through [7,8] and [8,x], and still alternates 2, 1, 2.
            LevelManager.Instance.CurrentDupID = dungeon;
            return LoadingTable.FindNextLoadingImg();
        }
    }

    [Fact]
    public void Auto_battle_walks_only_in_dungeons_with_waypoints()
    {
        stage.Put(new PatrolECont_Assemble
        {
            patrolEContList = { new() { id = 1, mapId = 7 }, new() { id = 2, mapId = 7 }, new() { id = 3 } },
        });
        stage.Load(PatrolTable.LoadData);
        // CheckCanPatrol answers for the dungeon set last, so both setters come before it.
        Assert.Equal([(7, true), (8, false), (0, true)], new[] { 7, 8, 0 }.Select(static dungeon =>
        {
            LevelManager.Instance.CurrentDupID = dungeon;
            PatrolTable.SetCurDupPartrol(dungeon);
            return (dungeon, PatrolTable.CheckCanPatrol());
        }));
        // This lookup goes by its argument and not by the current dungeon, which is 0 by now.
        Assert.Equal([1u, 2u], PatrolTable.GetCurDupPartrol(7).Select(static row => row.id));
    }

    [Theory]
    [InlineData("", 30)]
    [InlineData("no such device", 0)]
    public void UI_avoids_the_notch_of_a_known_device(string model, int notch)
    {
        stage.Put(new ScreenOffsetECont_Assemble
        {
            screenOffsetEContList = { new() { model = "Other", offset_y = 50 }, new() { model = model, offset_y = 30 } },
        });
        stage.Load(ScreenOffsetTable.LoadData);
        // The row with an empty model applies to the headless device and gives 30. An unknown
        // model leaves 0, and the row for Other with 50 is not used in either case.
        Assert.Equal(notch, Config.bannerHeight);
        Assert.Contains(stage.Game.Lines, line => line.Text.Contains(notch > 0 ? "刘海高度:30" : ",刘海高度没有配置"));
    }

    [Fact]
    public void Game_starts_without_the_optional_tables()
    {
        stage.Put("nicknameecont", [0xFF, 0xFF]);
        var isLoaded = false;
        // The callback must still come, unlike with a corrupt langalltextecont, which holds
        // start-up back.
        TableManager.Instance.OnResUpdateCompleted(() => isLoaded = true);
        stage.StepUntil(() => isLoaded);
        stage.Game.Step(frames: 10);
        Assert.Single(stage.Game.Errors, static line => line.Contains("nicknameecont"));
        Assert.Empty(MarryNickTable.GetNickNameECont(1));
    }

    [Fact]
    public void Scripts_read_rows_and_fill_records()
    {
        stage.Put(new ExpressionPropECont_Assemble
        {
            expressionPropEContList = { new() { id = 3, tag = "smile" }, new() { id = 4 } },
        });
        stage.Load(ExpressionTable.LoadData);
        using var runtime = new ScriptRuntime(new ScriptOptions());
        ScriptBinding.AddTo(runtime);
        // Lists are indexed from 1 in scripts, so [2] is the row with id 4. A failed assertion in
        // the script makes the run, and with it the test, fail.
        runtime.Run(
            """
            assert(ExpressionTable.GetExpressionConfigByID(3).tag == "smile")
            assert(ExpressionTable.getExpressionPropEContList()[2].id == 4)
            function fill(record) record:SetUIntData("id", 5) end
            """,
            "test");
        var record = new TableDataReq();
        // The script fills the caller's own record, so the values can be read from it afterwards.
        runtime.FindFunction("fill")!.Call(record);
        Assert.Equal(("id", 5u), (record.fieldName, record.uintValue));
    }
}
