namespace Vorn.Core;

/// <summary>Stand-in: drops an item to the ground and lets the player pick it up.</summary>
public sealed class ItemStateControl : ActorStateControl
{
    public void ItemBorn(Actor actor) { }

    public void ItemStatic(Actor actor) { }

    public void PlayerPickRsp(bool pickUpSucceed) { }
}
