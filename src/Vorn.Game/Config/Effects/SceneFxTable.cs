using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Effects on actors and in scenes. Many other tables name them by their numbers.</summary>
public static class SceneFxTable
{
    public const string fxInfoPath = "scenefxecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (fxInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Own.Take<SceneFxECont_Assemble>(name, oj,
        static table => Own.fxInfoDict = table.sceneFxEContList.LastById(static row => (int)row.id));

    public static SceneFxECont? GetSceneFxEContByID(int id) => Own.fxInfoDict.Find(id);

    /// <summary>The effect on an actor, from now on until it is stopped; an empty record for none.</summary>
    public static BindArtEffectVO GetSceneFxInfoByID(int id)
    {
        if (GetSceneFxEContByID(id) is not { } row) return default;
        return new BindArtEffectVO
        {
            parentBoneName = row.lastFxBone.Length > 0 ? row.lastFxBone : BindArtEffectVO.DefaultBone,
            effectName = row.name,
            castTime = App.Current.Clock.Time,
            lastTime = BindArtEffectVO.Endless,
            offsetPos = CellText.Vector(row.fxoffset),
        };
    }

    /// <summary>All names of effects, each once; null before the table is loaded.</summary>
    public static List<string>? GetFxList() =>
        Own.fxInfoDict?.Values.Where(static row => row.id != 0).Select(static row => row.name).ToNames();

    sealed class Rows : TableRows
    {
        public OrderedDictionary<int, SceneFxECont>? fxInfoDict;
    }
}
