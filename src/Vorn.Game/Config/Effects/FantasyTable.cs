using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Effects with which players adorn themselves.</summary>
public static class FantasyTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("fantasyecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Own.Take<FantasyECont_Assemble>(name, oj,
        static table => Own.fantasyInfoDict = table.fantasyEContList.ById(static row => row.id));

    public static FantasyECont? GetFantasyByID(int id) => Own.fantasyInfoDict.Find((uint)id);

    /// <summary>Unlike other effects it always sits at the spine, whatever its row says.</summary>
    public static BindArtEffectVO GetFantasyFxInfoByID(int id)
    {
        if (GetFantasyByID(id) is not { } row) return default;
        return new BindArtEffectVO
        {
            parentBoneName = BindArtEffectVO.DefaultBone,
            effectName = SceneFxTable.GetSceneFxEContByID((int)row.fx)?.name ?? "",
            castTime = App.Current.Clock.Time,
            lastTime = BindArtEffectVO.Endless,
        };
    }

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, FantasyECont>? fantasyInfoDict;
    }
}
