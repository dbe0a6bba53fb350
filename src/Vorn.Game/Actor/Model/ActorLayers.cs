using Vorn.Engine;

namespace Vorn.Core;

static class ActorLayers
{
    /// <summary>The layer of an actor's model and props. The shadow camera sees only the local player's.</summary>
    public static Layers Of(Actor? owner) => owner is { IsUnderPlayControl: true } ? Layers.Player : Layers.Actor;
}
