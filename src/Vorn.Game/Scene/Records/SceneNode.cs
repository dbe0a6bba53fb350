using System.Numerics;

namespace Vorn.Scene;

public enum SceneNodeState
{
    OutSideView,
    InsideDistantView,
    InsideNearbyView,
}

/// <summary>A square of the ground plane in a scene's tree.</summary>
public sealed class SceneNode
{
    /// <summary>All three are 0 for the root; the levels below it are 2 to 4.</summary>
    public int indexInTree, indexInParent, heightInTree;

    public SceneNodeState state;

    /// <summary>True if the node holds objects.</summary>
    public bool inUse;

    /// <summary>World x and z.</summary>
    public Vector2 boundMin, boundMax;

    /// <summary>The objects that fit into this node and into none of its children.</summary>
    public List<OCNodeObj>? ObjInNode;
}
