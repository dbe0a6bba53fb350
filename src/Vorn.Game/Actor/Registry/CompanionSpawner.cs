using System.Numerics;
using Vorn.Engine;
using static Vorn.Core.ActorInfoCreator;
using static Vorn.Core.ActorUIDCreator;

namespace Vorn.Core;

/// <summary>
/// Creates pets, mounts and wings at their owner, with a new uid. The owner is an actor or a bare scene object. Each method
/// returns null if the owner is missing.
/// </summary>
sealed class CompanionSpawner(ActorManager registry)
{
    /// <summary>How far from its owner a pet appears, in metres.</summary>
    const float PetDistance = 2;

    public Actor? Pet(Actor? owner, int entity) => owner is { IsHideModel: false }
        ? registry.CreatePet(GetPetID(), owner.GUID, GetPetPropSet(owner.GUID, entity), Ahead(owner, -PetDistance), 0)
        : null;

    public Actor? Pet2(Actor? owner, int entity) => owner is { IsHideModel: false }
        ? registry.CreatePet2(GetPetID(), owner.GUID, GetPetPropSet(owner.GUID, entity), Ahead(owner, PetDistance), 0)
        : null;

    public Actor? Mount(Actor? owner, int entity) => owner != null
        ? registry.CreateMount(GetMountID(), owner.GUID, GetRiderPropSet(owner.GUID, entity), owner.Pos, YawOf(owner))
        : null;

    public Actor? Mount(SceneObject? owner, int entity) => owner.Exists()
        ? registry.CreateMount(GetMountID(), owner, GetRiderPropSet(owner, entity), owner.Transform.Position, YawOf(owner))
        : null;

    public Actor? Wing(Actor? owner, int entity) => owner != null
        ? registry.CreateWing(GetWingID(), owner.GUID, GetWingPropSet(owner.GUID, entity), owner.Pos, YawOf(owner))
        : null;

    public Actor? Wing(SceneObject? owner, int entity) => owner.Exists()
        ? registry.CreateWing(GetWingID(), owner, GetWingPropSet(owner, entity), owner.Transform.Position, YawOf(owner))
        : null;

    static Vector3 Ahead(Actor owner, float distance) => owner.Pos + (owner.ToFaceDir * distance);

    static float YawOf(Actor owner) => owner.Rotation.ToEuler().Y;

    static float YawOf(SceneObject owner) => owner.Transform.Euler.Y;
}
