using CusProtobuf;

namespace Vorn.Server;

/// <summary>Lets players move between the lines of an outdoor map: parallel copies, whose players don't meet.</summary>
sealed class Lines
{
    public const int First = 1, Count = 2;

    readonly Sessions sessions;
    readonly Travel travel;

    public Lines(Routes routes, Sessions sessions, Travel travel)
    {
        this.sessions = sessions;
        this.travel = travel;
        routes.On<GetDupLineReq>(List);
        routes.On<SwitchLineReq>(Switch);
        travel.Sending += Announce;
    }

    /// <summary>The client needs the line before it prepares the map, because the line decides which NPCs exist.</summary>
    static void Announce(PlayerCharacter character)
    {
        if (!character.Map.Data.IsOutdoor) return;
        var line = new PPlayCount { key = "lineIndex", value = character.Map.Line };
        character.Player.Send(new DupPropInitRsp { createTime = 0, prop = new PDupProp { playCount = { line } } });
    }

    /// <summary>Lists only the map that the player is on.</summary>
    void List(Player player, GetDupLineReq message)
    {
        var response = new GetDupLineRsp { dupId = message.dupId, errCode = ErrorCodes.Refused };
        if (player.Visit?.Map is { Data.IsOutdoor: true } map && map.Id == message.dupId)
        {
            var here = sessions.Players.Select(static other => other.Visit?.Map).OfType<MapInstance>()
                .Where(theirs => (theirs.Realm, theirs.Id) == (map.Realm, map.Id))
                .ToLookup(static theirs => theirs.Line);
            response.errCode = 0;
            response.lines.AddRange(
                Enumerable.Range(First, Count).Select(line => new PDupLine { index = line, playerNum = here[line].Count() }));
        }
        player.Send(response);
    }

    /// <summary>The player stays on the spot. A line is no escape from a fight, and no revival.</summary>
    void Switch(Player player, SwitchLineReq message)
    {
        var character = player.Visit is { IsRunning: true, Map.Data.IsOutdoor: true } visit ? visit.Character : null;
        var isAllowed = character is { IsDead: false } && !character.Threats.Attackers.Any(static other => other.IsTargetable) &&
            message.index is >= First and < First + Count && message.index != character.Map.Line;
        player.Send(new SwitchLineRsp { index = message.index, errCode = ErrorCodes.RefusedUnless(isAllowed) });
        if (!isAllowed) return;
        player.ChosenLines[character!.Map.Data] = message.index;
        travel.Enter(player, character.Map.Data, Location.Of(character).ToPoint());
    }
}
