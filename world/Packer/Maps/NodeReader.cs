/*
 * Appends one typed record to the map's CopyVOData for each statement except a phase, which is
 * only registered. Read takes the id, then offers the keyword to ReadPoint, ReadArea and
 * ReadSetting; the one that knows it consumes the remaining words. Words are consumed from left to
 * right, so the order of the helper calls is the syntax of a node. ReadDestination also collects
 * ground positions in map.Destinations, and a portal may add to map.Effects. Heights and fog come
 * from map.Layout, which must be complete beforehand.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads the statements below "map" into node records. world/Content/scene/nodes.md describes them.</summary>
sealed class NodeReader(MapDefinition map, MapTables tables)
{
    /// <summary>
    /// ReadSnare picks the quad when the statement gives a size, otherwise the circle.
    /// </summary>
    const int CircleSnare = 1, QuadSnare = 2;
    const int MaxMonstersPerSpawn = 30;

    readonly CopyVOData nodes = map.Nodes;

    /// <summary>
    /// Ids share one number space across the kinds of node, phases included, because map.Statements
    /// is keyed by id alone. On a duplicate, TryAdd keeps the earlier statement, so the message can
    /// name its line.
    /// </summary>
    public void Read(Statement statement)
    {
        var words = statement.Arguments();
        var id = words.Integer(min: 1);
        if (!map.Statements.TryAdd(id, statement)) throw words.Error($"Line {map.Statements[id].Line} has node {id} already.");
        // Phases refer to the other nodes, so the PhaseReader reads them afterwards.
        if (statement.Keyword == "phase") return;
        // Each reader returns false before it consumes a word, so the next one starts at the same
        // place. Keep that in a new case, or the readers after it see the wrong words.
        if (!ReadPoint(statement, id, words) && !ReadArea(statement, id, words) && !ReadSetting(statement.Keyword, id, words))
        {
            throw statement.UnknownKeyword();
        }
        words.ExpectEnd();
    }

    /// <summary>
    /// Copies the array with the node at its end, and starts from an empty one when it is null. The
    /// caller's field is replaced through the ref, and a kind that has no nodes leaves its field
    /// untouched.
    /// </summary>
    static void Add<T>([NotNull] ref T[]? array, T node) => array = [.. array ?? [], node];

    static float Turn(WordReader words) => words.NumberAfter("turn");

    /// <summary>
    /// For records that store a direction on the ground instead of an angle.
    /// </summary>
    static Vector2 Facing(float yaw) => Turns.Forward(yaw).OnGround();

    /// <summary>
    /// Expects the label, then a number from 1 to max. Only the range is checked; ids that must
    /// exist in a table go through RowOf.
    /// </summary>
    static int Labelled(WordReader words, string label, int max = int.MaxValue)
    {
        words.Expect(label);
        return words.Integer(1, max);
    }

    /// <summary>
    /// Returns the whole row, not just the id, because ReadSnare also needs its radius.
    /// </summary>
    static TableRow RowOf(WordReader words, List<TableRow> table, string subject)
    {
        var id = words.Integer();
        return table.Find(row => row.Id == id) ?? throw words.Error($"There is no {subject} {id} in the tables.");
    }

    /// <summary>Reads an id for which 0 means none.</summary>
    static int RowOrNone(WordReader words, List<TableRow> table, string subject) =>
        words.Accept("0") ? 0 : RowOf(words, table, subject).Id;

    /// <summary>Nodes that are written "KIND ID x z ...".</summary>
    bool ReadPoint(Statement statement, int id, WordReader words)
    {
        // Object initializers run in written order, so position before faceAngle means that the
        // coordinates precede "turn" in the statement. Swapping two initializers changes the
        // syntax.
        switch (statement.Keyword)
        {
            case "born": Add(ref nodes.playerBornVOArray, new() { id = id, position = At(), faceAngle = Turn(words) }); break;
            case "point": Add(ref nodes.virtualPointArray, new() { id = id, position = At(), faceAngle = Turn(words) }); break;
            case "pedestal":
                // No destination: a pedestal may be inside an obstacle.
                var foot = words.Vector2();
                // The written number is a height above the terrain: with terrain at 12 and 1.5
                // written, the point lies at 13.5. The terrain is asked rather than Layout.Floor,
                // which has no answer inside an obstacle. The result joins the ordinary virtual
                // points.
                var top = foot.AtHeight(map.Layout.Terrain.Height(foot) + words.Number());
                Add(ref nodes.virtualPointArray, new() { id = id, position = top, faceAngle = Turn(words) });
                break;
            case "goal": Add(ref nodes.refreshTerminalVOArray, new() { id = id, position = At() }); break;
            case "scene-ai":
                // The position is read first because the word "row" stands between it and the id,
                // and RowOf expects just the number.
                var character = new SceneAIVO { id = id, position = At() };
                words.Expect("row");
                Add(ref nodes.sceneAIVOArray, character with { aiID = RowOf(words, tables.SceneCharacters, "character").Id });
                break;
            case "herb": Add(ref nodes.collectVOArray, new() { id = id, position = At(), type = Labelled(words, "row") }); break;
            case "npc":
                Add(ref nodes.npcBornArray,
                    new() { id = id, position = At(), npcTypeID = Labelled(words, "row"), npcFaceAngle = Turn(words) });
                break;
            case "fighter":
                Add(ref nodes.clientBornPositionVOArray,
                    new() { id = id, position = At(), camp = Labelled(words, "camp", 2), faceAngle = Turn(words) });
                break;
            case "portal":
                // The target map and born point are only checked to be at least 1, not looked up.
                var portal = new TransferOutPointVO { id = id, position = At(), radius = words.Positive() };
                portal.toCopyID = Labelled(words, "map");
                portal.toBornPointID = Labelled(words, "born");
                Add(ref nodes.transferOutVOArray, portal);
                // The optional effect comes last and stands exactly where the portal does, at the
                // height found for it.
                if (words.Accept("effect")) map.Effects.Add(new(words.Word(), portal.position, statement) { IsEffect = true });
                break;
            case "spawn":
                // The monster id follows the radius without a label: "spawn 5 10 20 3 101 count 4
                // turn 90" puts four of monster 101 around x 10, z 20 within radius 3.
                var spawn = new NPCMonsterVO { id = id, position = At(), radius = words.Positive() };
                spawn.monsterTypeID = RowOf(words, tables.Monsters, "monster").Id;
                spawn.count = Labelled(words, "count", MaxMonstersPerSpawn);
                spawn.monsterFaceAngle = Turn(words);
                Add(ref nodes.npcMonsVOArray, spawn);
                break;
            default: return false;
        }
        return true;

        // Consumes two numbers and registers a destination, so call it exactly once per node.
        Vector3 At() => ReadDestination(statement, words);
    }

    /// <summary>
    /// Nodes that cover or divide ground. "size" and "safe" give two corners that are not checked
    /// against the floor; the others have a position that must pass ReadDestination.
    /// </summary>
    bool ReadArea(Statement statement, int id, WordReader words)
    {
        switch (statement.Keyword)
        {
            case "size":
                var bounds = ReadRect(words);
                // This record holds three-dimensional corners, unlike the safe area's, so the
                // height is filled with 0.
                var (min, max) = (bounds.Min.AtHeight(0), bounds.Max.AtHeight(0));
                Add(ref nodes.mapSizeVOArray, new() { id = id, minVector = min, maxVector = max, angle = Turn(words) });
                break;
            case "safe":
                var box = ReadRect(words);
                Add(ref nodes.safeAreaVOArray, new() { id = id, minVector = box.Min, maxVector = box.Max, angle = Turn(words) });
                break;
            case "wall":
                // The width is read here and the turn in the next statement, which gives the order
                // "x z width turn".
                var wall = new BlockWallVO { id = id, position = ReadDestination(statement, words), width = words.Positive() };
                Add(ref nodes.blockWallArray, wall with { dir = Facing(Turn(words)) });
                break;
            case "same-side":
                var line = new SameSideVO { id = id, position = ReadDestination(statement, words), dir = Facing(Turn(words)) };
                Add(ref nodes.sameSideVOArray, line);
                break;
            case "snare": Add(ref nodes.snareVOArray, ReadSnare(statement, id, words)); break;
            default: return false;
        }
        return true;
    }

    /// <summary>Nodes without a position on the ground.</summary>
    bool ReadSetting(string keyword, int id, WordReader words)
    {
        switch (keyword)
        {
            case "camera":
                var (offset, fieldOfView) = (words.Vector3(), words.Positive());
                // The camera looks from its offset towards the "look" point, or towards the zero
                // point when there is none. An offset of (0, 10, -8) alone gives the direction (0,
                // -10, 8): down and forward.
                var angle = Rotation.Look((words.Accept("look") ? words.Vector3() : Vector3.Zero) - offset).ToEuler();
                Add(ref nodes.camVOArray, new() { id = id, offsetPos = offset, angle = angle, fieldOfView = fieldOfView });
                break;
            case "npc-move":
                var move = new NPCMoveVO { id = id, npcBornId = Labelled(words, "npc"), isFollower = words.Accept("follow") };
                // A follower takes no further words. Otherwise "stay" leaves VirtualPointId at its
                // default, and anything else must be "point" with an id.
                if (!move.isFollower && !words.Accept("stay")) move.VirtualPointId = Labelled(words, "point");
                Add(ref nodes.npcMoveVOArray, move);
                break;
            case "play-scene-ai": Add(ref nodes.playSceneAIVOArray, new() { id = id, sceneAINodeID = words.Integer(1) }); break;
            case "story": Add(ref nodes.storyVOArray, new() { id = id, storyId = words.Integer(1) }); break;
            case "morph":
                Add(ref nodes.morphVOArray, new() { id = id, morphId = RowOrNone(words, tables.Morphs, "morph") });
                break;
            case "costume":
                Add(ref nodes.crossDressVOArray, new() { id = id, crossDressId = RowOrNone(words, tables.Costumes, "costume") });
                break;
            case "music": Add(ref nodes.playBGMVOArray, new() { id = id, bgmName = words.Word() }); break;
            case "fog":
                // Takes no words: the colour is copied from the layout, so the node matches the
                // scene's own fog.
                var fog = map.Layout.Environment.FogColor;
                Add(ref nodes.fogSettingVOArray, new() { id = id, r = fog.R, g = fog.G, b = fog.B, a = fog.A });
                break;
            default: return false;
        }
        return true;
    }

    /// <summary>
    /// Reads two corners. Swapped corners, or ones that share an x or z, give a width or height
    /// that isn't positive and are rejected.
    /// </summary>
    static Rect ReadRect(WordReader words)
    {
        var rect = Rect.Between(words.Vector2(), words.Vector2());
        return rect is { Width: > 0, Height: > 0 } ? rect : throw words.Error("The south-west corner comes first.");
    }

    /// <summary>
    /// Reads x and z and takes the height from the layout's floor. Only a point that passes both
    /// checks is added to map.Destinations.
    /// </summary>
    Vector3 ReadDestination(Statement statement, WordReader words)
    {
        var point = words.Vector2();
        if (point.Near(Vector2.Zero)) throw words.Error("No node may lie at the origin: the game takes that for 'not found'.");
        var height = map.Layout.Floor(point)
            ?? throw statement.Error($"This {statement.Keyword} is in water, in an obstacle or outside the boundary.");
        map.Destinations.Add(new Destination(statement, point.AtHeight(height)));
        return point.AtHeight(height);
    }

    /// <summary>
    /// Position, table row and an optional size, in that order. Two numbers after the row make a
    /// quad; without them the snare is a circle, and its size is the diameter from the table.
    /// </summary>
    SnareVO ReadSnare(Statement statement, int id, WordReader words)
    {
        var center = ReadDestination(statement, words);
        var row = RowOf(words, tables.Snares, "snare");
        var isQuad = words.AtNumber;
        var size = isQuad ? words.Vector2() : new Vector2(2 * row.Number("radius"));
        // Between two tests a player covers up to TopSpeed metres. At a top speed of 6, a circle
        // of radius 3 is 6 m wide and fails, because a player could step over it; 6.5 m passes.
        // The narrower side decides.
        if (Math.Min(size.X, size.Y) <= tables.TopSpeed)
        {
            throw statement.Error($"The game tests snares once a second, so a snare must be wider than {tables.TopSpeed} m.");
        }
        // Half extents along x and z. A quad of 8 by 6 around x 10, z 20 has its top left corner
        // at x 6, z 23. The corners keep the centre's height and aren't turned, which is why dir
        // is constant.
        var (right, up) = (Vector3.UnitX * size.X / 2, Vector3.UnitZ * size.Y / 2);
        return new SnareVO
        {
            id = id,
            snareId = row.Id,
            position = center,
            center = center.OnGround(),
            radius = row.Number("radius"),
            dir = Vector2.UnitY,
            snareType = isQuad ? QuadSnare : CircleSnare,
            posTopLeft = center - right + up,
            posTopRight = center + right + up,
            posBottomLeft = center - right - up,
            posBottomRight = center + right - up,
        };
    }
}
