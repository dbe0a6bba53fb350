using System.Numerics;

namespace Vorn.Core;

/// <summary>
/// Runs the client's side of one kind of map node. A dealer is created once, in <see cref="NodeDealers"/>, and serves every
/// map. It overrides only the steps in which it has something to do.
/// </summary>
public abstract class AbstractDupInfoDealer
{
    /// <summary>A map's node data has loaded. Nothing of the previous map may survive this call.</summary>
    public abstract void Init(CopyVOData copyVOData);

    /// <summary>The scene and the player have loaded. Called again each time the same map is re-entered.</summary>
    public virtual void Prepare() { }

    /// <summary>The map starts. Called again each time the same map is re-entered.</summary>
    public virtual void ReallyStart() { }

    /// <summary>Returns zero if the dealer has no such node.</summary>
    public virtual Vector3 GetPointByID(int id) => Vector3.Zero;

    /// <summary>Called every frame while the map runs.</summary>
    public virtual void Update() { }

    /// <summary>The map is left, possibly before <see cref="Init"/> was called for it.</summary>
    public virtual void Destroy() { }

    /// <summary>Returns <see cref="ETriggerType.None"/> if the dealer has no such node.</summary>
    public abstract ETriggerType GetNodeTypeByID(int id);

    /// <param name="timestamp">Server time of the activation in milliseconds; 0 if unknown.</param>
    /// <returns>True if the node is this dealer's; later dealers are then not asked.</returns>
    public virtual bool OnServerActiveNewNode(int nodeID, long timestamp) => false;

    /// <returns>True if the node is this dealer's; later dealers are then not asked.</returns>
    public virtual bool OnServerFinishNode(int nodeID) => false;

    /// <summary>Returns the first node, in data order, with the given key. A map may lack the array altogether.</summary>
    private protected static T? FirstNode<T>(T[]? nodes, int key, Func<T, int> keyOf) where T : struct
    {
        foreach (var node in nodes.AsSpan())
        {
            if (keyOf(node) == key) return node;
        }
        return null;
    }
}
