using System.Numerics;
using Vorn.Engine;

namespace Vorn.Scene;

/// <summary>A scene's objects, sorted into a quadtree over the ground plane for streaming.</summary>
public sealed class OCTree : Asset
{
    internal const int Height = 4;
    internal const int MaxObjects = 4096;

    /// <summary>View radii in metres.</summary>
    public float nearbyView, distantView;

    public float rootSize;
    public Vector2 rootCenter;

    /// <summary>The 85 nodes, in the order of <see cref="Core.QuadTree{T}"/>.</summary>
    public SceneNode[]? nodeArray;
}
