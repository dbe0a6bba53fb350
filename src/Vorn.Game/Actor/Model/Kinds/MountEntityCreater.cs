/*
 * Builds a mount by type id, on the layer chosen for its owner.
 */
using Vorn.Engine;

namespace Vorn.Core;

public sealed class MountEntityCreater : ActorEntityCreater
{
    public MountEntityCreater(Actor act) : base(act) => entityID = (uint)act.TypeID;

    private protected override Layers Layer => ActorLayers.Of(actor.FindOwner());
}
