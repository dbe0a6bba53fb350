using CusProtobuf;

namespace Vorn.Server;

/// <summary>A plant that any player may gather.</summary>
sealed class Herb(uint uid, MapInstance map, HerbNode node) : Entity(uid, map, new MapPoint(node.Id, node.Position, 0))
{
    /// <summary>The row of the scripts' table of gather points.</summary>
    public int TypeId => node.Type;

    protected override ActorKind ActorKind => ActorKind.Collection;

    protected override PActorPropSet Properties(Language language) => new() { collectProp = new() { collectId = TypeId } };
}
