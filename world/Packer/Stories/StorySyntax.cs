/*
 * Turns the statements of a story into nodes, each with a component name, JSON settings, a time
 * span and, for cameras and actors, a path of keys. ReadNodes takes the top statements in order,
 * and ReadNode reads the words of each from left to right. Its helpers share one WordReader, so
 * each must stop just where the next begins. A mistake found on the way is thrown as an error at
 * its word or statement.
 */
using System.Numerics;
using System.Text.Json.Nodes;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>Reads the nodes of one story, and checks that the content has what they refer to.</summary>
/// <param name="length">The story's length in seconds.</param>
sealed class StorySyntax(SourceSet sources, float length)
{
    const int FirstGroupId = 100;

    readonly EntityContent content = new(sources);

    public List<StoryNode> ReadNodes(Statement story)
    {
        var nodes = new List<StoryNode>();
        foreach (var statement in story.Children)
        {
            // The number counts all nodes, not those of one keyword: a camera after two actors is
            // "camera_3".
            var node = ReadNode(statement, $"{statement.Keyword}_{nodes.Count + 1}");
            // The game leaves the story's view when any camera node ends, even if another is active.
            if (IsCamera(node) && nodes.Exists(other => IsCamera(other) && (other.End > node.Start)))
            {
                // Only the nodes above are compared, so cameras must also be written in time
                // order. One that ends at 5 lets the next start at 5, but one without "until" has
                // no end and rules out any later camera.
                throw statement.Error("A camera must start after the previous one has ended.");
            }
            nodes.Add(node);
        }
        return nodes;

        static bool IsCamera(StoryNode node) => node.Component == nameof(StoryCamNode);
    }

    StoryNode ReadNode(Statement statement, string name)
    {
        var words = statement.Arguments();
        var (component, settings) = statement.Keyword switch
        {
            "camera" => (nameof(StoryCamNode), new JsonObject { ["fieldOfView"] = words.Integer(min: 1, max: 179) }),
            "actor" => (nameof(StoryCreateActorNode), ReadActor(words)),
            "effect" => (nameof(StoryFxNode), new JsonObject { ["fxName"] = content.ReadEffect(words), ["lastTime"] = -1 }),
            "sound" => (nameof(StoryAudioNode), ReadSound(words)),
            "music" => (nameof(StoryBgMuiceNode), new JsonObject { ["audioName"] = content.ReadSound(words) }),
            _ => throw statement.UnknownKeyword(),
        };
        // The times follow the settings, in this order: with "until 5 at 2", the "at" stays unread
        // and ExpectEnd rejects it.
        var start = words.Accept("at") ? ReadTime(words) : 0;
        var end = words.Accept("until") ? ReadTime(words) : float.PositiveInfinity;
        if (end <= start) throw words.Error("A node must end after it starts.");
        words.ExpectEnd();
        var hasPath = statement.Keyword is "camera" or "actor";
        // Nodes without a path take no children, so a line indented below one is an error instead
        // of being dropped.
        if (!hasPath && statement.Children is [var child, ..]) throw child.UnknownKeyword();
        return new StoryNode(name, component, settings, start, end, hasPath ? ReadPath(statement) : null);
    }

    JsonObject ReadSound(WordReader words) =>
        new() { ["audioName"] = content.ReadSound(words), ["loop"] = words.Accept("loop") ? 1 : 0 };

    JsonObject ReadActor(WordReader words)
    {
        var id = words.Integer(min: 0);
        var entity = sources.FindAsset($"actor/config/entity_{id}") ?? throw words.Error($"There is no entity {id}.");
        var settings = new JsonObject { ["actorID"] = id };
        if (words.Accept("motion"))
        {
            settings["actorState"] = (int)ECharactorStateECont.StoryState;
            settings["motionID"] = ReadMotion(words, entity);
        }
        // The options have a fixed order, and each can be left out. In "wings 2 weapon x" the
        // "weapon" comes too late, stays unread and fails in ExpectEnd.
        if (words.Accept("weapon")) settings["mainWeaponName"] = content.ReadProp(words);
        if (words.Accept("second")) settings["offWeaponName"] = content.ReadProp(words);
        if (words.Accept("wings")) settings["wingID"] = words.Integer(min: 1);
        if (words.Accept("effect")) settings["effectName"] = content.ReadEffect(words);
        return settings;
    }

    /// <summary>Reads the id of a story group. The game takes a small number as an index, so such an id is converted.</summary>
    static int ReadMotion(WordReader words, Source entity)
    {
        var id = words.Integer(min: 1);
        var groups = Records.Read<EntityVO>(entity.Bytes)!.groupsInStateArray!
            .First(static state => state.groupType == (int)EntityState.Story).groupInGroupsArray!;
        var index = groups.FindIndex(group => group.groupID == id);
        if (index < 0) throw words.Error($"The entity has no 'story {id}'.");
        // With the group ids 1, 5 and 120, "motion 5" gives the index 1, while "motion 120" stays
        // 120. The lookup covers both cases, so an id that the entity lacks never gets this far.
        return id < FirstGroupId ? index : id;
    }

    StoryPath ReadPath(Statement node)
    {
        var keys = new List<StoryKey>();
        foreach (var statement in node.Children)
        {
            if (statement.Keyword != "key") throw statement.UnknownKeyword();
            var words = statement.Arguments();
            var time = ReadTime(words);
            // Equal times fail too, so the times of a path strictly increase.
            if (keys is [.., var previous] && time <= previous.Time) throw words.Error("Keys must be in time order.");
            var position = words.Vector3();
            keys.Add(new StoryKey(time, position, ReadTarget(words, position)));
            words.ExpectEnd();
        }
        return keys.Count > 0 ? new StoryPath(keys) : throw node.Error($"'{node.Keyword}' needs at least one key.");
    }

    static Vector3 ReadTarget(WordReader words, Vector3 position)
    {
        // Without "look", the target is the position plus the forward vector for the "turn" angle,
        // which is 0 if not given.
        if (!words.Accept("look")) return position + Turns.Forward(words.NumberAfter("turn"));
        var target = words.Vector3();
        return target.Near(position) ? throw words.Error("A key cannot look at its own position.") : target;
    }

    float ReadTime(WordReader words)
    {
        var time = words.Number();
        // Both ends are allowed: in a story of 10 seconds, 0 and 10 pass.
        return time >= 0 && time <= length ? time : throw words.Error("This time is outside the story.");
    }
}
