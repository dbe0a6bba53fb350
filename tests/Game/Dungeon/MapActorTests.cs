/*
 * Checks which actors a map holds and how it treats the player. Each test enters a map through
 * MapStage, which also delivers server responses and records requests, and then looks the actors
 * up in ActorManager. Where a test needs its own portals, NPCs, table rows or line, it sets them
 * before entering, because the map builds its nodes from them on entry.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using static Vorn.Game.Tests.MapStage;

namespace Vorn.Game.Tests;

/// <summary>The actors of a map: those that the server sends, NPCs, statues, and the player at a portal.</summary>
public sealed class MapActorTests : IDisposable
{
    readonly MapStage maps = new();

    static ActorManager Actors => ActorManager.Instance;

    static IEnumerable<int> Npcs => Actors.GetActorsByType(EActorType.Npc).Select(static npc => npc.ActData.TypeID).Order();

    public void Dispose() => maps.Dispose();

    [Theory]
    [InlineData(Valley, "")]
    [InlineData(Cave, "ACTOR_CREATE ACTOR_DESTORY")]
    public void Actors_come_and_go_and_only_dungeons_notify_the_scripts(int map, string commands)
    {
        maps.Enter(map);
        // Watching starts after the entry, so the creation of the player is not counted.
        maps.Game.Watch(NoticeCommand.ACTOR_CREATE, NoticeCommand.ACTOR_DESTORY);
        maps.Receive(new EnterViewRsp { actors = { Describe(5, EActorType.Monster, new Vector3(3, 0, 4)) } });
        Assert.Equal(new Vector3(3, 0, 4), Actors.GetActorByUID(5)?.Pos);
        // The unknown id 99 comes first, to show that it is skipped and the rest of the list still
        // handled.
        maps.Receive(new LeaveViewRsp { uidList = { 99, 5 } });
        Assert.Null(Actors.GetActorByUID(5));
        Assert.Equal(commands, string.Join(' ', maps.Game.Commands));
    }

    [Theory]
    [InlineData(Valley, 8, 8)]
    [InlineData(Cave, 8, 8)]
    [InlineData(Arena, 8, 1)]
    [InlineData(Valley, float.NaN, 1)]
    public void Teleport_moves_the_player_except_in_a_duel_or_to_nowhere(int map, float x, float expected)
    {
        maps.Enter(map);
        maps.Receive(new TeleportPosRsp { pos = ProtobufTool.ChangeVector3ToPVector3(new Vector3(x, 0, 1)) });
        maps.Game.Step();
        // The player starts at x = 1, so an expected 1 means that the teleport was ignored, as in
        // the duel or for a position that is not a number.
        Assert.Equal(expected, maps.Player.Pos.X);
    }

    [Fact]
    public void Guild_list_replaces_the_statues()
    {
        static WorshipGuildListRsp List(params string[] owners)
        {
            var list = new WorshipGuildListRsp();
            list.guildList.AddRange(owners.Select(static name =>
                new PWorshipGuild { guildName = "guild", ownerInfo = new PWorshipPlayer { playerName = name } }));
            return list;
        }

        maps.Enter(Valley);
        maps.Receive(List("Old"), List("Mira", "Tao"));
        var statues = Actors.GetActorsByType(EActorType.Stone)
            .Select(static stone => $"{stone.ActData.campID} {stone.ActData.NickName}");
        // The camp id is the owner's index in the latest list, and the statue of the first list is
        // gone.
        Assert.Equal(["0 Mira", "1 Tao"], statues);
    }

    [Theory]
    [InlineData(Locked, 10, 2)]
    [InlineData(Locked, 9, 0)]
    [InlineData(Cave, 1, 2)] // Too low a level, but the server decides for maps with a group.
    [InlineData(77, 99, 0)]
    public void Portal_asks_once_for_each_entry_if_the_target_is_allowed(int target, int level, int requests)
    {
        UserDataManager.Instance.Level = level;
        maps.SetNodes(Valley,
            $$""" "transferOutVOArray": [{ "id": 20, "position": [1, 30, 1], "radius": 2, "toCopyID": {{target}} }] """);
        // The player arrives inside the portal, which does not count as an entry. The rim is inside.
        maps.Enter(Valley);
        // The portal covers x from -1 to 3, and its height of 30 does not matter. The player
        // starts inside, leaves at 3.01, enters at 3, stays at 2, leaves at 9 and enters again at
        // 1: two entries, hence two requests if the target is allowed.
        foreach (var x in (float[])[2, 3.01f, 3, 2, 9, 1])
        {
            maps.Player.Pos = Born with { X = x };
            maps.Game.Step(0.2);
        }
        Assert.Equal(Enumerable.Repeat(20, requests), maps.Sent<TransPortalReq>().Select(static request => request.portalId));
    }

    [Fact]
    public void Npcs_exist_once_and_only_on_their_lines()
    {
        string[] lines = ["", "", "[1,3]", "[x]", "3"];
        // Only table 9 has rows, with the NPC type as key. Type 5 is past the end of the array and
        // gets no row, so its node must not create an NPC.
        Shared.Of<ScriptTables>().Rows = (table, key) => table == 9 && key < lines.Length ? NpcRow(key, lines[key]) : [];
        var nodes = ((int[])[1, 1, 2, 3, 4, 5]).Select(static (type, i) =>
            $$"""{ "id": {{30 + i}}, "npcTypeID": {{type}}, "position": [{{i + 1}}, 0, 5] }""");
        maps.SetNodes(Valley, $""" "npcBornArray": [{string.Join(',', nodes)}] """);
        // The line is set before the map is entered, which decides the NPCs created there.
        StaticModuleFunc.SetDupPlayCount("lineIndex", 3);
        maps.Enter(Valley);
        Assert.Equal([1, 2], Npcs);
        // Both nodes of type 1 lead to the NPC of the first.
        var first = DupDataManager.Instance.GetNPCByNodeID(31)!;
        Assert.Equal((1, 30), (first.Pos.X, DupDataManager.Instance.GetNPCNodeIdByTypeID(1)));

        foreach (var line in (int[])[2, 3])
        {
            StaticModuleFunc.SetDupPlayCount("lineIndex", line);
            NotificationManager.Instance.PostCommand(NoticeCommand.UPDATE_LINE_INDEX);
            Assert.Equal([1], Npcs);
        }

        maps.Enter(Valley);
        maps.Receive(new EnterViewRsp());
        Assert.Equal([1, 2], Npcs);
        // Type 1 has to be the same object as before, so entering the map again must not build it
        // a second time.
        Assert.Same(first, Actors.GetNPCByNPCType(1));
    }

    /// <summary>
    /// Builds a row of two cells, the id as an unsigned number and then the lines as text.
    /// </summary>
    static TableDataReq[] NpcRow(int id, string lines)
    {
        TableDataReq[] row = [new(), new()];
        row[0].SetUIntData("id", (uint)id);
        row[1].SetStringData("lineExist", lines);
        return row;
    }
}
