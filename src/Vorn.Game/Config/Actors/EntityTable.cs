using CusProtobuf;

namespace Vorn.Core;

/// <summary>Non-player entities: their skeleton and parts, size and speed.</summary>
public static class EntityTable
{
    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("entityidecont", EntityLoaded));

    public static void EntityLoaded(string name, object? oj) => Data.Store<EntityIdECont_Assemble>(name, oj,
        static table => Data.entityDict = table.entityIdEContList.LastById(static row => row.id));

    /// <returns>The id of the skeleton and parts description; 0 for none.</returns>
    public static uint GetEntityID(uint id) => Data.entityDict.Find(id)?.entityId ?? 0;

    public static ModelInfoECont? GetModelInfoByID(uint id) =>
        Data.entityDict.Find(id) is { } entity ? MonsterTable.GetModelInfoByID(entity.modelInfoId) : null;

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, EntityIdECont>? entityDict;
    }
}
