using Vorn.UI;

namespace Vorn.Core;

/// <summary>A stone. With no entity it counts as built without a model.</summary>
public sealed class StoneEntityCreater : ActorEntityCreater
{
    public StoneEntityCreater(Actor act) : base(act)
    {
        autoSetProp = true;
        hudType = EHUDType.Stone;
    }

    public override void CreateActorToScene()
    {
        if (entityID == 0) actor.IsEntityCreated = true;
        else base.CreateActorToScene();
    }

    protected override void SetPorpOnActor() => CreateProps(costume: null);
}
