using CusProtobuf;

namespace Vorn.Core;

/// <summary>The children of couples. Nothing loads it at the start; who wants it does.</summary>
public static class BabyTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("babybaseecont", babyBaseInfoLoaded));

    public static void babyBaseInfoLoaded(string name, object? content) =>
        Own.Take<BabyBaseECont_Assemble>(name, content, static table =>
        {
            Own.bases = table.babyBaseEContList;
            Own.Request("babystageecont", babyStageLoaded);
        });

    public static void babyStageLoaded(string name, object? content) => Own.Take<BabyStageECont_Assemble>(name, content,
        static table => Own.stages = table.babyStageEContList);

    public static BabyBaseECont? GetBaseBabyConfig() => Own.bases?.FirstOrDefault();

    public static BabyStageECont? GetBabyStageByID(uint id) => Own.stages?.Find(row => row.id == id);

    /// <summary>The entities of all stages, each once; null before they are loaded.</summary>
    public static List<uint>? GetbabyAllModels() => Own.stages?.Select(static row => row.entityId).Distinct().ToList();

    sealed class Rows : TableRows
    {
        public List<BabyBaseECont>? bases;
        public List<BabyStageECont>? stages;
    }
}
