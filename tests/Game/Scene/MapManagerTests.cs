/*
 * Checks which maps are open to a player and which automatic fight point suits the player's
 * defence. The tests fill the user, task and attribute managers and the tables first, and then ask
 * the map manager, which combines them.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class MapManagerTests : IDisposable
{
    readonly ActorStage stage = new();

    static MapManager Maps => MapManager.Instance;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Map 1 opens at exactly level 5. Map 2 stays shut because its first entry asks for 6 and the
    /// later one is ignored. Map 3 opens through the finished task 7 despite level 50, map 4 waits
    /// for task 8, and map 5 is unknown.
    /// </summary>
    [Fact]
    public void First_entry_of_a_map_decides_and_a_task_overrides_the_level()
    {
        UserDataManager.Instance.Level = 5;
        TaskManager.Instance.SetFinishList([7]);
        Maps.SetMapList([new() { mapid = 1, openLevel = 5 }, new() { mapid = 2, openLevel = 6 }]);
        Maps.SetMapList([new() { mapid = 2 }, new() { mapid = 3, openLevel = 50, taskId = 7 }, new() { mapid = 4, taskId = 8 }]);

        Assert.Equal([1, 3], Enumerable.Range(1, 5).Where(Maps.CheckIsOpen));
    }

    /// <summary>
    /// Among equal defences the last area wins, so 5, 3, 5 gives point 3. The defence of 10.9
    /// counts as 10 and an area must lie below it, so 10, 11, 12 yields the fallback of map 0 and
    /// point 1.
    /// </summary>
    [Theory]
    [InlineData(new uint[] { 5, 3, 5 }, 1, 3)]
    [InlineData(new uint[] { 3, 5, 4 }, 1, 2)]
    [InlineData(new uint[] { 10, 11, 12 }, 0, 1)]
    public void Best_fight_point_is_in_the_hardest_area_below_the_players_defence(uint[] defences, int map, int point)
    {
        var areas = new GradeRangeECont_Assemble();
        areas.gradeRangeEContList.AddRange(defences.Select(static (defence, i) => Area(defence, $"[{i + 1}]")));
        // Both areas would be the hardest below 10, but one is for elite monsters and the other
        // has no points, so neither may be chosen.
        areas.gradeRangeEContList.AddRange(Area(9, "[8]", elite: 1), Area(9, "[]"));
        stage.Load(GradeRangeTable.LoadData, areas);
        stage.Load(MapUnlockTable.LoadData, new MapUnlockECont_Assemble { mapUnlockEContList = { new() { id = 1 } } });
        stage.AddPlayer();
        AttrManager.Instance.SetAttr(["def"], [10.9f]);
        Maps.SetMapList([new() { mapid = 1 }]);

        var best = Maps.GetBestAutoFightPoint();

        Assert.Equal((map, point), (best.mapid, best.fightPoint));

        static GradeRangeECont Area(uint defence, string points, uint elite = 0) =>
            new() { mapId = 1, recomDef = defence, pointId = points, eliteMons = elite };
    }
}
