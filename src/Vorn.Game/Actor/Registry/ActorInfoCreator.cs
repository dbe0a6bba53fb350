using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Builds the property sets of actors that the client creates itself. A set holds only the actor's table id, and is not pooled.
/// The forms that take an owner return null if the owner is missing.
/// </summary>
public static class ActorInfoCreator
{
    public static PActorPropSet? GetPetPropSet(uint belongActorID, int petEntityID) => OwnedBy(belongActorID, petEntityID);

    public static PActorPropSet? GetRiderPropSet(uint belongActorID, int petEntityID) => OwnedBy(belongActorID, petEntityID);

    public static PActorPropSet? GetRiderPropSet(SceneObject? belongGO, int petEntityID) => OwnedBy(belongGO, petEntityID);

    public static PActorPropSet GetRiderPropSet(int petEntityID) => OfType(petEntityID);

    public static PActorPropSet? GetWingPropSet(uint belongActorID, int petEntityID) => OwnedBy(belongActorID, petEntityID);

    public static PActorPropSet? GetWingPropSet(SceneObject? belongGO, int petEntityID) => OwnedBy(belongGO, petEntityID);

    public static PActorPropSet GetStoryActorPropSet(int petEntityID) => OfType(petEntityID);

    public static PActorPropSet GetCountDownActorPropSet(int entityID) => OfType(entityID);

    /// <summary>Returns a set that gives a record this <see cref="ActorData.TypeID"/>.</summary>
    internal static PActorPropSet OfType(int typeId) => new() { monsterProp = new PMonsterProp { monsterId = typeId } };

    static PActorPropSet? OwnedBy(uint owner, int typeId) =>
        ActorManager.Instance.GetActorByUID(owner) is null ? null : OfType(typeId);

    static PActorPropSet? OwnedBy(SceneObject? owner, int typeId) => owner.Exists() ? OfType(typeId) : null;
}
