using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Effects on actors and in scenes. Many other tables refer to them by id.</summary>
public static class SceneFxTable
{
    public const string fxInfoPath = "scenefxecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (fxInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Data.Store<SceneFxECont_Assemble>(name, oj,
        static table => Data.fxInfoDict = table.sceneFxEContList.LastById(static row => (int)row.id));

    public static SceneFxECont? GetSceneFxEContByID(int id) => Data.fxInfoDict.Find(id);

    /// <summary>An actor-bound effect that starts now and runs until stopped; a default value for an unknown id.</summary>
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

    /// <summary>The distinct effect names; null until the table is loaded.</summary>
    public static List<string>? GetFxList() =>
        Data.fxInfoDict?.Values.Where(static row => row.id != 0).Select(static row => row.name).ToNames();

    sealed class Rows : TableRows
    {
        public OrderedDictionary<int, SceneFxECont>? fxInfoDict;
    }
}
