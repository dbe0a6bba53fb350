using System.Numerics;

namespace Vorn.Scene;

/// <summary>A tree node that lists its children by id. Scenes are stored as <see cref="SceneNode"/> instead.</summary>
public sealed class OCTreeNodeData
{
    public float childMaxSize;
    public int id, nodeDeepLevel;
    public Vector2 boundMin, boundMax;
    public List<OCNodeObj>? ObjInNode;
    public List<int>? ChildNodes;
}
