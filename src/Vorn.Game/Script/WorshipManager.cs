using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>
/// The statues of guild leaders that players worship. A statue's slot is its guild's index in <see cref="guildList"/>; the
/// scripts supply a position and an image for each slot.
/// </summary>
public sealed class WorshipManager
{
    readonly BusHandlers busHandlers;

    // By slot: ids of the current map's points, and image ids.
    int[]? stonePos, honorImageIdArray;

    public WorshipManager() => busHandlers = new BusHandlers { Commands = [(NoticeCommand.LeaveOutDoor, OnLeaveScene)] };

    public static WorshipManager Instance => Shared.Of<WorshipManager>();

    public List<PWorshipGuild>? guildList { get; set; }

    /// <summary>The statue that the player has selected, or null.</summary>
    public Actor? currentSelectActor { get; set; }

    static NotificationManager Bus => NotificationManager.Instance;

    public void Init() => busHandlers.Register();

    public void Destroy()
    {
        busHandlers.Remove();
        Shared.Forget<WorshipManager>();
    }

    public void SetStonePos(int[]? pointIds) => stonePos = pointIds;

    public void SetImageId(int[]? imageIds) => honorImageIdArray = imageIds;

    public void SetSignature(int slot, string? signature) => GetInfo(slot)?.signature = signature ?? "";

    /// <summary>Returns zero for a slot without a point.</summary>
    public Vector3 GetPosByStoneId(int slot) => PointOf(slot) is { } id ? DupDataManager.Instance.GetPosByID(id) : Vector3.Zero;

    /// <inheritdoc cref="GetPosByStoneId"/>
    public float GetAngleByStoneId(int slot) => PointOf(slot) is { } id ? DupDataManager.Instance.GetAngleById(id) : 0;

    public PWorshipGuild? GetInfo(int slot) => guildList?.ElementAtOrDefault(slot);

    /// <summary>Returns 0 for a slot without an image.</summary>
    public int GetImageId(int slot) => honorImageIdArray?.ElementAtOrDefault(slot) ?? 0;

    /// <summary>Called every frame. Drops the selection once the statue is gone or the player has walked away from it.</summary>
    public void UpdateSelecActor() // sic
    {
        if (currentSelectActor is not { } statue || ActorManager.Instance.Player is not { } player) return;
        if (!statue.IsDestroy && Vector3.Distance(player.Pos, statue.Pos) <= Config.playerAutoFindTargetDis) return;
        Bus.PostMessage(ENotificationInfo.CancelSelectWorshipStone, 0);
        currentSelectActor = null;
    }

    public void OnLeaveScene(string command) => currentSelectActor = null;

    int? PointOf(int slot) => slot >= 0 && slot < stonePos?.Length ? stonePos[slot] : null;
}
