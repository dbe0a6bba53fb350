using Vorn.Script;

namespace Vorn.Core;

/// <summary>A map with the condition that opens it, or a spot for the automatic battle.</summary>
[ForScripts]
public sealed class MapItem
{
    public int mapid;

    /// <summary>0 for no condition. Ignored if there is a <see cref="taskId"/>.</summary>
    public int openLevel;

    /// <summary>The task that must have been handed in; 0 for none.</summary>
    public int taskId;

    /// <summary>The id of a point node.</summary>
    public int fightPoint;
}
