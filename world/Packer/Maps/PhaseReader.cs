using System.Text.Json.Nodes;

namespace Vorn.Packing;

/// <summary>
/// Reads the "phase" nodes of a dungeon into the course that the server's Phase class reads. Clients never receive it.
/// world/Content/scene/nodes.md describes the syntax.
/// </summary>
sealed class PhaseReader(MapDefinition map, ItemCatalog items)
{
    /// <summary>The kinds of node on which a client acts when they are activated.</summary>
    static readonly string[] Activatable =
        ["wall", "goal", "story", "morph", "costume", "play-scene-ai", "npc-move", "same-side"];

    /// <summary>Call after all other nodes of the map have been read.</summary>
    public JsonArray Read(List<Statement> phases)
    {
        if (phases is [var first, ..] && !map.IsDungeon) throw first.Error("Only a dungeon has phases.");
        return [.. phases.Select(Read)];
    }

    JsonObject Read(Statement statement)
    {
        var words = statement.Arguments();
        var (id, nodes, rewards) = (words.Integer(), new List<int>(), new JsonArray());
        if (words.Accept("with"))
        {
            do nodes.Add(Node(words, Activatable));
            while (words.AtNumber);
        }
        while (words.Accept("reward"))
        {
            var item = items.Read(words);
            rewards.Add(new JsonObject { ["kind"] = item, ["count"] = items.ReadCount(words, item) });
        }
        var phase = new JsonObject { ["id"] = id, ["nodes"] = new JsonArray([.. nodes]), ["rewards"] = rewards };
        words.Expect("until");
        ReadEnd(words, phase, nodes);
        words.ExpectEnd();
        return phase;
    }

    void ReadEnd(WordReader words, JsonObject phase, List<int> active)
    {
        if (words.Accept("slain"))
        {
            phase["spawn"] = Node(words, "spawn");
        }
        else if (words.Accept("near"))
        {
            phase["point"] = Node(words, "point");
            phase["radius"] = words.Positive();
        }
        else if (words.Accept("story"))
        {
            var story = Node(words, "story");
            phase["story"] = active.Contains(story) ? story : throw words.Error("The story must be one of the phase's nodes.");
        }
        else
        {
            phase["seconds"] = words.Accept("seconds") ? words.Positive() : throw words.Error(
                "Expected 'slain', 'near', 'story' or 'seconds' after this.");
        }
    }

    int Node(WordReader words, params string[] kinds)
    {
        var id = words.Integer();
        return kinds.Contains(map.Statements.GetValueOrDefault(id)?.Keyword)
            ? id
            : throw words.Error($"Map {map.Id} has no node {id} of the kind {string.Join(" or ", kinds)}.");
    }
}
