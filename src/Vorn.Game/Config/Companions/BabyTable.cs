using CusProtobuf;

namespace Vorn.Core;

/// <summary>Babies of married players. Not loaded at start-up: callers must load it first.</summary>
public static class BabyTable
{
    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("babybaseecont", babyBaseInfoLoaded));

    public static void babyBaseInfoLoaded(string name, object? content) =>
        Data.Store<BabyBaseECont_Assemble>(name, content, static table =>
        {
            Data.bases = table.babyBaseEContList;
            Data.Request("babystageecont", babyStageLoaded);
        });

    public static void babyStageLoaded(string name, object? content) => Data.Store<BabyStageECont_Assemble>(name, content,
        static table => Data.stages = table.babyStageEContList);

    public static BabyBaseECont? GetBaseBabyConfig() => Data.bases?.FirstOrDefault();

    public static BabyStageECont? GetBabyStageByID(uint id) => Data.stages?.Find(row => row.id == id);

    /// <summary>The distinct entity ids of all stages; null until the table is loaded.</summary>
    public static List<uint>? GetbabyAllModels() => Data.stages?.Select(static row => row.entityId).Distinct().ToList();

    sealed class Rows : TableRows
    {
        public List<BabyBaseECont>? bases;
        public List<BabyStageECont>? stages;
    }
}
