/*
 * Builds a wing by type id; the local player's goes on the player layer.
 */
using Vorn.Engine;

namespace Vorn.Core;

public sealed class WingEntityCreater : ActorEntityCreater
{
    public WingEntityCreater(Actor act) : base(act) => entityID = (uint)act.TypeID;

    private protected override Layers Layer => ActorLayers.Of(actor.FindOwner());
}
