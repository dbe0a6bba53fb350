using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A map's node data, stored as "dup/info/" + the map row's configName.</summary>
public sealed class CopyConfig : Asset
{
    /// <summary>The node graph, which only a server runs.</summary>
    public NodeRelationship[]? nodesArray;

    public CopyVOData copyVOData = new();
}

public sealed class NodeRelationship
{
    public int currentNodeID;
    public int[]? contentIDs;
    public int contentRelation;
    public int[]? succeedNodeIDs, failedNodeIDs, runningNodeIDs;
}
