using CusProtobuf;
using Vorn.Engine;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Decides which maps are open to the player, from a list that the scripts provide.</summary>
public sealed class MapManager
{
    readonly List<MapItem> mapList = [];

    [ForScripts]
    public static MapManager Instance => Shared.Of<MapManager>();

    /// <summary>Adds to the list. Of several entries for one map, the first counts.</summary>
    [ForScripts]
    public void SetMapList(MapItem?[]? items) => mapList.AddRange(items?.OfType<MapItem>() ?? []);

    [ForScripts]
    public bool CheckIsOpen(int mapid) => mapList.Find(item => item.mapid == mapid) switch
    {
        null => false,
        { taskId: not 0 and var task } => TaskManager.Instance.CheckFinishTaskByID(task),
        var map => UserDataManager.Instance.Level >= map.openLevel,
    };

    /// <summary>Picks the hardest area of the open maps that the player's defence and level are good for.</summary>
    /// <returns>Without such an area, the map id is 0 and the point is in the first area of the last open map.</returns>
    [ForScripts]
    public MapItem GetBestAutoFightPoint()
    {
        var result = new MapItem();
        if (MapUnlockTable.MapUnlockEContList is not { } maps || ActorManager.Instance.Player is not { } player) return result;
        var defence = (long)AttrManager.Instance.GetAttrValue("def");
        var best = 0u;
        foreach (var map in maps.Select(static row => (int)row.id).Where(CheckIsOpen))
        {
            if (GradeRangeTable.GetGradeRangeListByMapID(map) is not [var first, ..] areas) continue;
            if (result.mapid == 0) result.fightPoint = RandomPoint(first) ?? result.fightPoint;
            foreach (var area in areas)
            {
                if (area.recomDef >= defence || area.recomDef < best || area.eliteMons == 1) continue;
                if (area.recomLevel - player.ActData.Level > ConstTable.SelectMonsterMoreLevel) continue;
                if (RandomPoint(area) is { } point)
                {
                    result.fightPoint = point;
                    result.mapid = map;
                    best = area.recomDef;
                }
            }
        }
        return result;
    }

    static int? RandomPoint(GradeRangeECont area) =>
        CellText.Integers(area.pointId) is { Count: > 0 } points ? points[App.Current.Random.Next(points.Count)] : null;
}
