/*
 * Declares lookups that turn a node id into a number or direction.
 */
using System.Numerics;

namespace Vorn.Core;

/// <summary>Stand-in: traps.</summary>
public abstract class SnareDealer : AbstractDupInfoDealer
{
    public abstract int GetTypeByNodeId(int nodeId);

    public abstract Vector2 GetDirByNodeId(int nodeId);
}
