using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>Turns the actors that the server describes into registered actors. It keeps no reference to a message.</summary>
static class ServerActors
{
    /// <summary>Far more than any map shows. Registering an actor takes longer the more there are.</summary>
    const int MaxActors = 5000;

    static ActorManager Registry => ActorManager.Instance;

    /// <summary>Returns the yaw for a direction from the server: its heading minus 90 degrees, or 0 if it has none.</summary>
    public static float FacingAngle(Vector3 direction)
    {
        if (direction.Horizontal().Normalized().Near(Vector3.Zero)) return 0;
        var heading = float.RadiansToDegrees(MathF.Atan2(direction.X, direction.Z));
        return (heading < 0 ? heading + 360 : heading) - 90;
    }

    /// <summary>Creates the actors that came into view, and moves and refreshes those already known.</summary>
    public static void EnterView(List<PActor> described)
    {
        foreach (var entry in described)
        {
            var isAllowed = Registry.GetAllActor().Count < MaxActors || Registry.GetActorByUID(entry.uid) != null;
            if (isAllowed) OnGetCreateActorInfo(entry);
            else App.Current.Log.WarningOnce($"There are more than {MaxActors} actors; some are ignored.");
        }
        Registry.DestroyUnusedActors();
    }

    public static void LeaveView(List<uint> uids)
    {
        foreach (var uid in uids)
        {
            if (uid == Registry.Player?.GUID) CustomDebug.LogError("Ignored the removal of the player from its own view.");
            else Registry.DestroyActor(uid);
        }
        Registry.SendOnLinePlayerListToServer();
    }

    /// <summary>Creates or reuses the local player, and makes the loading screen wait for its model.</summary>
    /// <returns>False, after logging why, if the description is unusable. The map cannot be entered then.</returns>
    public static bool EnterPlayer(PActor? role)
    {
        if (!TryReadPlacement(role, out var pos, out var yaw)) return false;
        NotificationManager.Instance.PostCommand(NoticeCommand.BUFF_INIT);
        var player = Registry.Player;
        if (player != null)
        {
            UpdatePlayerInfo(player, role);
            UpdateActorPosAndRotation(player, pos, yaw);
        }
        else
        {
            Registry.DestroyActor(role.uid);
            player = Registry.CreatePlayer(role.uid, role.props, pos, yaw);
            Registry.SendOnLinePlayerListToServer();
        }
        if (role.buffInfo != null) player.AddBuff(role.buffInfo.buffs);
        Registry.AppendToLoadingCheckList(player);
        Registry.FinishLoadingCheckAppending();
        return true;
    }

    static void OnGetCreateActorInfo(PActor entry)
    {
        if (!TryReadPlacement(entry, out var pos, out var yaw) || Create(entry, pos, yaw) is not { } actor) return;
        actor.ActData.SetActorProp(entry.props);
        UpdateActorPosAndRotation(actor, pos, yaw);
        if (entry.buffInfo is { buffs.Count: > 0 }) actor.AddBuff(entry.buffInfo.buffs);
    }

    /// <summary>Returns null for the kinds that only the client creates.</summary>
    static Actor? Create(PActor entry, Vector3 pos, float yaw) => (EActorType)entry.actorType switch
    {
        EActorType.OnLinePlayer => Registry.CreatePlayerHero(entry.uid, entry.props, pos, yaw),
        EActorType.Hero => Registry.CreateHero(entry.uid, entry.props, pos, yaw),
        EActorType.Monster => Registry.CreateMonster(entry.uid, entry.props, pos, yaw),
        EActorType.Summon => Registry.CreateSummon(entry.uid, entry.props, pos, yaw),
        EActorType.Item => Registry.CreateItem(entry.uid, entry.props, pos, yaw),
        EActorType.Snare => Registry.CreateSnare(entry.uid, entry.props, pos, yaw),
        EActorType.Collection => Registry.CreateCollectionOL(entry.uid, entry.props, pos, yaw),
        _ => null,
    };

    static void UpdatePlayerInfo(Actor player, PActor role)
    {
        Registry.RemoveUnusedMark(player);
        player.ResetForReuse();
        if (role.props?.fighterProp is not { mountIdSpecified: true }) player.ActData.MountID = -1;
        Registry.CheckPlayerUIDChange(role.uid);
        player.ActData.SetActorProp(role.props);
        RemoveEndedBuffs(player, role);
        player.TakeOffCostume();
        player.EntityCreater?.CheckRecreatePlayerAI();
    }

    /// <summary>Leaves the buffs that go on alone, because their effects would start again.</summary>
    static void RemoveEndedBuffs(Actor player, PActor role)
    {
        var held = player.buffOnActor?.GetAllBuffOnActor().Select(static buff => buff.buffId) ?? [];
        var listed = role.buffInfo?.buffs.Select(static buff => buff.buffId) ?? [];
        player.RemoveBuff([.. held.Except(listed)]);
    }

    /// <summary>The teleport ends whatever move a known actor was making.</summary>
    static void UpdateActorPosAndRotation(Actor actor, Vector3 pos, float yaw)
    {
        actor.Pos = pos;
        actor.Rotation = Rotation.FromYaw(yaw);
        if (actor.SimDealer != null) actor.EnqueueCommand(new TeleportMotionCommand(0) { idlePos = pos });
    }

    static bool TryReadPlacement([NotNullWhen(true)] PActor? entry, out Vector3 pos, out float yaw)
    {
        var (position, direction) = (ProtobufTool.ReadFinite(entry?.pos), ProtobufTool.ReadFinite(entry?.dir));
        pos = position.GetValueOrDefault();
        yaw = FacingAngle(direction.GetValueOrDefault());
        if (entry != null && position.HasValue && direction.HasValue) return true;
        CustomDebug.LogError($"Ignored actor {entry?.uid}: its position or direction is missing or not a number.");
        return false;
    }
}
