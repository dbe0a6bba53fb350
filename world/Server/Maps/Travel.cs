using CusProtobuf;

namespace Vorn.Server;

/// <summary>
/// Takes players onto maps and off them. Every entry is the same exchange: TransferSceneRsp, EnterDupRsp and EnterViewRsp, then
/// WaitForStartReq from the client once it has loaded the map, and WaitForStartRsp.
/// </summary>
sealed class Travel
{
    /// <summary>The server only estimates a runner's position between reports, so a portal reaches this much further.</summary>
    const float PortalTolerance = 4;

    readonly WorldFile world;
    readonly MapInstances maps;
    readonly Locations locations;
    readonly Tasks tasks;

    public Travel(Routes routes, Sessions sessions, WorldFile world, MapInstances maps, Locations locations, Tasks tasks)
    {
        this.world = world;
        this.maps = maps;
        this.locations = locations;
        this.tasks = tasks;
        routes.On<WaitForStartReq>(Start);
        routes.On<TransferSceneReq>(ChangeMap);
        routes.On<TransPortalReq>(UsePortal);
        routes.On<LeaveBattleReq>(LeaveDungeon);
        sessions.Resumed += Resume;
        sessions.Disconnected += Leave;
        sessions.Left += Leave;
    }

    /// <summary>Raised before a client is told to load a map, also after a reconnect.</summary>
    public event Action<PlayerCharacter>? Sending;

    /// <summary>Raised when the client has loaded the map.</summary>
    public event Action<PlayerCharacter>? Started;

    /// <summary>
    /// Sends a player who has entered the game to where the role was last, if the world still has that spot. A dungeon has
    /// ended with the player's last session, so the role comes out of it.
    /// </summary>
    public void Arrive(Player player)
    {
        if (locations.Find(player.Role) is not { } last || !world.Maps.TryGetValue(last.Map, out var map))
            Enter(player, world.Home, world.Home.Nodes.BornPoints[0]);
        else if (map.IsOutdoor)
            Enter(player, map, last.ToPoint());
        else
            Enter(player, world.Home, ArrivalPoint(map, world.Home));
    }

    /// <summary>Takes a player out of a dungeon or off another server. A duellist returns to its last position.</summary>
    public void SendHome(Player player, bool isReconnect = false)
    {
        var from = player.Visit!.Map.Data;
        var point = from.IsDuel ? locations.Find(player.Role)!.ToPoint() : ArrivalPoint(from, world.Home);
        Enter(player, world.Home, point, isReconnect);
    }

    /// <returns>Null if the map doesn't exist or is closed to the player. The client applies the same rule at portals.</returns>
    public MapData? FindOpenMap(Player player, int id)
    {
        // A duel starts only from the home map: sent a duel's map again, a client would create the fighters twice.
        if (!world.Maps.TryGetValue(id, out var map) || (map.IsDuel && player.Visit?.Map.Data != world.Home)) return null;
        var isUnlocked = map.OpeningTask != 0 && tasks.IsFinished(player, map.OpeningTask);
        return isUnlocked || player.Role.Level >= map.Row.dupLvl || map.Row.dupGroup != 0 ? map : null;
    }

    public void Enter(Player player, MapData map, MapPoint point, bool isReconnect = false)
    {
        player.Visit?.Leave();
        var realm = map.IsCrossServer ? Realms.CrossServer : player.Session.Realm;
        var instance = maps.Open(realm, map, player.ChosenLines.GetValueOrDefault(map, Lines.First));
        if (instance.Ground.Snap(point.Position) is null) point = map.Nodes.BornPoints[0];
        var character = new PlayerCharacter(player, instance, point, world.Careers[player.Role.Career]);
        if (player.Visit is { } previous) character.Continue(previous.Character);
        locations.Save(character);
        player.Visit = new Visit(player, character);
        SendMap(player, isReconnect);
    }

    /// <summary>A duel can't be resumed, because its fighters existed only on the client.</summary>
    void Resume(Player player)
    {
        if (player.Visit is { Map.Data.IsDuel: true }) SendHome(player, isReconnect: true);
        else SendMap(player, isReconnect: true);
    }

    void SendMap(Player player, bool isReconnect)
    {
        if (player.Visit is not { } visit) return;
        Sending?.Invoke(visit.Character);
        player.Send(new TransferSceneRsp { sceneId = visit.Map.Id, reconnect = isReconnect ? 1 : 0 });
        player.Send(new EnterDupRsp { role = visit.Character.Describe(player.Language) });
        visit.BeginLoading();
    }

    void Start(Player player, WaitForStartReq message)
    {
        if (player.Visit is not { } visit) return;
        if (visit.Start()) Started?.Invoke(visit.Character);
        player.Send(new WaitForStartRsp());
        if (visit.EndsTeleport) player.Send(new TeleportPosRsp { pos = visit.Character.Position.ToMessage() });
        visit.EndsTeleport = false;
    }

    void ChangeMap(Player player, TransferSceneReq message)
    {
        if (player.Visit is not { IsRunning: true } visit || FindOpenMap(player, message.sceneId) is not { } map)
            player.Send(new TransferSceneRsp { sceneId = message.sceneId, errCode = ErrorCodes.Refused });
        else if (map == visit.Map.Data)
            SendMap(player, isReconnect: false);
        else
            Enter(player, map, ArrivalPoint(visit.Map.Data, map));
    }

    void UsePortal(Player player, TransPortalReq message)
    {
        var portal = player.Visit is { IsRunning: true } visit ? FindPortal(visit.Character, message.portalId) : null;
        var map = portal is null ? null : FindOpenMap(player, portal.MapId);
        player.Send(new TransPortalRsp { portalId = message.portalId, errCode = ErrorCodes.RefusedUnless(map != null) });
        if (map != null) Enter(player, map, map.Nodes.BornPoint(portal!.BornPointId));
    }

    void LeaveDungeon(Player player, LeaveBattleReq message)
    {
        var isInDungeon = player.Visit is { IsRunning: true, Map.Data.IsOutdoor: false };
        player.Send(new LeaveBattleRsp { errCode = ErrorCodes.RefusedUnless(isInDungeon) });
        if (isInDungeon) SendHome(player);
    }

    void Leave(Player player)
    {
        if (player.Visit is not { } visit) return;
        visit.Leave();
        locations.Save(visit.Character);
    }

    static Portal? FindPortal(Entity near, int id) => Array.Find(near.Map.Data.Nodes.Portals, portal =>
        portal.Id == id && near.Position.DistanceTo(portal.Position) <= portal.Radius + PortalTolerance);

    /// <summary>Players arrive as if through the portal between the two maps, if there is one.</summary>
    static MapPoint ArrivalPoint(MapData from, MapData to) =>
        Array.Find(from.Nodes.Portals, portal => portal.MapId == to.Row.id) is { } portal
            ? to.Nodes.BornPoint(portal.BornPointId)
            : to.Nodes.BornPoints[0];
}
