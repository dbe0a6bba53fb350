using CusProtobuf;

namespace Vorn.Core;

/// <summary>What actors other than players are built of, and how large and fast they are.</summary>
public static class EntityTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("entityidecont", EntityLoaded));

    public static void EntityLoaded(string name, object? oj) => Own.Take<EntityIdECont_Assemble>(name, oj,
        static table => Own.entityDict = table.entityIdEContList.LastById(static row => row.id));

    /// <returns>The description of bones and parts; 0 for none.</returns>
    public static uint GetEntityID(uint id) => Own.entityDict.Find(id)?.entityId ?? 0;

    public static ModelInfoECont? GetModelInfoByID(uint id) =>
        Own.entityDict.Find(id) is { } entity ? MonsterTable.GetModelInfoByID(entity.modelInfoId) : null;

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, EntityIdECont>? entityDict;
    }
}
