using Vorn.Engine;

namespace Vorn.Core;

static class ActorLayers
{
    /// <summary>The layer of an actor's model and props. The shadow camera sees only the local player's.</summary>
    public static Layers Of(Actor? owner) => owner is { IsUnderPlayControl: true } ? Layers.Player : Layers.Actor;

    /// <summary>Returns the layer of the actor that a mount or a pair of wings belongs to.</summary>
    public static Layers OfOwner(Actor companion) =>
        Of(companion.ActData is ICompanionData data ? ActorManager.Instance.GetActorByUID(data.BelongID) : null);
}
