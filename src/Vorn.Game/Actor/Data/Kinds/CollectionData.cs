using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>A gather point or a totem.</summary>
[ForScripts]
public sealed class CollectionData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet)
{
    /// <summary>The type of gather point that shows an anger value in its name.</summary>
    public const int ANGER_COLLECT_TYPE = 2;

    public override EActorType ActorType => EActorType.Collection;

    /// <param name="name">Returned if the table has no name for the point.</param>
    public static string? GetShowName(Actor? actor, string? name)
    {
        if (actor?.ActData.collectID is not { } id || !CollectTable.IsContainCollectData(id)) return name;
        var ownName = Text(id, "name");
        if (CollectTable.GetCollectUIntByID(id, "collectType") != ANGER_COLLECT_TYPE) return ownName ?? name;
        return Text(id, "argsName") is { } format
            ? CustomDebug.SafeFormat(format, ownName, CollectTable.GetCollectUIntByID(id, "angry"))
            : name;
    }

    /// <summary>Returns 0 if the point has no camp, 1 if it is in the given actor's camp, otherwise 2.</summary>
    public int CollectCampType(Actor? refActor) => campID == 0 ? 0 : refActor?.ActData.campID == campID ? 1 : 2;

    public override void SetBaseInfo()
    {
        if (CollectTable.IsContainCollectData(collectID)) EntityID = CollectTable.GetCollectUIntByID(collectID, "entityId");
        else CustomDebug.Log($"ID为:{collectID}的采集物未配置");
    }

    public override void SetModelInfo() => UseEntityModel(EntityID);

    static string? Text(int id, string column) =>
        TextTable.GetTextByID((int)CollectTable.GetCollectUIntByID(id, column)) is { Length: > 0 } text ? text : null;
}
