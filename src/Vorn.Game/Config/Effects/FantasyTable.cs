/*
 * Finds cosmetic effect rows by id and turns them into effects bound to an actor. A row holds only
 * an effect id, so the name comes from SceneFxTable, which must be loaded too.
 */
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Cosmetic effects worn by players.</summary>
public static class FantasyTable
{
    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("fantasyecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Data.Store<FantasyECont_Assemble>(name, oj,
        static table => Data.fantasyInfoDict = table.fantasyEContList.ById(static row => row.id));

    public static FantasyECont? GetFantasyByID(int id) => Data.fantasyInfoDict.Find((uint)id);

    /// <summary>Unlike other effects, always attaches to the spine and ignores the bone in its row.</summary>
    public static BindArtEffectVO GetFantasyFxInfoByID(int id)
    {
        // An unknown id gives a default value, whereas a known row whose effect is missing gives a
        // filled value with an empty effectName.
        if (GetFantasyByID(id) is not { } row) return default;
        // castTime is read at this call, so a stored result would keep its old start time.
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
