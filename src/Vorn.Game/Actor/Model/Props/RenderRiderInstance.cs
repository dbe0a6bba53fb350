using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The mount of a preview. It carries a bare model instead of an actor, and moves it to the seat itself.</summary>
public sealed class RenderRiderInstance : RiderInstance
{
    /// <summary>The actor is not kept.</summary>
    public override void Init(EPropInstanceType insType, Actor actor) => propInstanceType = insType;

    /// <param name="renderActorPos">Where the mount stands, if its model exists already.</param>
    public void Init(EPropInstanceType insType, SceneObject? innerGO, Vector3 renderActorPos)
    {
        if (!innerGO.Exists()) return;
        mountActor?.InnerGO?.Transform.Position = renderActorPos;
        Init(insType, innerGO);
    }

    private protected override Actor? CreateMount(int riderID, int entityID) =>
        ActorManager.Instance.CreateMount(riderID, entityID);
}
