using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A teleport request that waits for the server to move the player.</summary>
public sealed class TeleportMission(int nodeID, BaseDelegate<bool>? callback)
{
    /// <summary>An arrival counts if it comes within this many seconds and metres.</summary>
    public const float errorteleTime = 10, errorDis = 3;

    readonly float time = App.Current.Clock.Time;

    internal bool HasTimedOut => App.Current.Clock.Time - time >= errorteleTime;

    /// <summary>Reports to the requester whether the player arrived at the node in time.</summary>
    public void Callback(Vector3 pos) =>
        callback?.Invoke(!HasTimedOut && (pos - DupDataManager.Instance.GetPosByID(nodeID)).Horizontal().Length() < errorDis);
}
