/*
 * Turns one parsed statement into a TaskDefinition. Read takes the number and the title, then
 * ReadPart handles the children from top to bottom and stores what they say in the fields, from
 * which Read finally builds the record. Each instance serves a single task, since the fields are
 * never reset. The methods share a WordReader and consume its words, so the order of their calls
 * is the syntax. Order also matters between children: a 'lead' goal uses the 'from' read before
 * it.
 */
using System.Numerics;

namespace Vorn.Packing;

/// <summary>Reads one "task" statement, and checks the maps and nodes that it names.</summary>
sealed class TaskReader(int id, IReadOnlyList<MapDefinition> maps, SourceSet sources)
{
    /// <summary>The dialogue has this many cells, experience and coins included.</summary>
    const int MaxRewards = 5;

    readonly List<RewardItem> items = [];
    readonly List<int> opens = [];
    DelayedGift? gift;
    Dialogue? from, to;
    TaskGoal? goal;
    bool hasFilm;
    /// <summary>
    /// For exp and coins 0 means not given, as their statements require at least 1.
    /// </summary>
    int exp, coins, textCount;

    public TaskDefinition Read(Statement statement)
    {
        if (statement.Keyword != "task") throw statement.UnknownKeyword();
        var words = statement.Arguments();
        // TaskCompiler passes the position counted from 1, so the second statement must have the
        // number 2.
        if (words.Integer() != id) throw words.Error($"Expected {id}: tasks are numbered in the order in which they are played.");
        // Arguments are evaluated from left to right: the Chinese title comes first, then the
        // English one.
        var title = AddText(statement, words.Word(), words.Word());
        words.ExpectEnd();
        foreach (var child in statement.Children) ReadPart(child);
        // A missing 'from' is allowed: such a task starts by itself.
        if (goal is null || to is null) throw statement.Error("A task needs a goal and a statement 'to'.");
        // Sign adds 1 for experience and 1 for coins, whatever the amount. Four items with both
        // make 6 and are refused; three make 5 and pass. The delayed gift isn't counted.
        if (items.Count + Math.Sign(exp) + Math.Sign(coins) > MaxRewards)
        {
            throw statement.Error($"The dialogue shows at most {MaxRewards} rewards.");
        }
        // A led NPC takes the task back where it was led to.
        if (goal.Escort != null && to.Npc == from!.Npc) to = to with { Place = goal.Place! };
        return new TaskDefinition(id, title, from, goal, to, hasFilm, exp, coins, items, opens, gift);
    }

    static TaskPlace PlaceOf(MapDefinition map, int node, Vector3 position) =>
        new(map.Id, node, position.X, position.Y, position.Z);

    /// <summary>
    /// Reads a node's number and returns the first node that has it; a null array counts as empty.
    /// It searches for the index because T may be a struct, whose default value couldn't be told
    /// from a node.
    /// </summary>
    static T ReadNode<T>(WordReader words, T[]? nodes, Func<T, int> idOf, string kind)
    {
        var node = words.Integer(min: 1);
        var index = Array.FindIndex(nodes ?? [], other => idOf(other) == node);
        return index >= 0 ? nodes![index] : throw words.Error($"The map has no {kind} {node}.");
    }

    void ReadPart(Statement statement)
    {
        var words = statement.Arguments();
        switch (statement.Keyword)
        {
            case "from": from = ReadDialogue(statement, words); break;
            case "to": to = ReadDialogue(statement, words); break;
            case "film": hasFilm = true; break;
            case "exp": exp = words.Integer(min: 1); break;
            case "coins": coins = words.Integer(min: 1); break;
            case "item": items.Add(ReadItem(words)); break;
            case "opens": opens.Add(words.Integer(min: 1)); break;
            // Named arguments are evaluated as written, so the seconds are read before the item.
            // Swapping them would change the syntax.
            case "gift": gift = new DelayedGift(Seconds: words.Integer(min: 1), Item: ReadItem(words)); break;
            default:
                // Any other keyword must be a goal; ReadGoal refuses unknown ones. It consumes the
                // goal's own words first, so the two texts stand at the end of the line.
                var next = ReadGoal(statement, words) with { Text = AddText(statement, words.Word(), words.Word()) };
                goal = goal is null ? next : throw statement.Error("A task has only one goal.");
                break;
        }
        // Each case must have consumed all its words by now; a leftover one is an error.
        words.ExpectEnd();
    }

    RewardItem ReadItem(WordReader words)
    {
        var item = sources.Items.Read(words);
        return new RewardItem(item, words.Accept("count") ? sources.Items.ReadCount(words, item) : 1);
    }

    static int ReadCount(WordReader words) => words.Accept("count") ? words.Integer(min: 1) : 1;

    TaskGoal ReadGoal(Statement statement, WordReader words)
    {
        // The text id 0 is only provisional: ReadPart replaces it once the words after the goal
        // are read.
        var empty = new TaskGoal(statement.Keyword, Text: 0);
        switch (statement.Keyword)
        {
            // With lines below it, 'reach' means talking to an NPC, whose node is also the place.
            // This case must precede the plain one, which would otherwise accept the statement.
            case "reach" when statement.Children.Count > 0:
                var talk = ReadDialogue(statement, words);
                return empty with { Place = talk.Place, Talk = talk };
            case "reach": return empty with { Place = ReadPlace(ReadMap(words), words) };
            case "lead":
                var place = ReadPlace(ReadMap(words), words);
                return empty with { Place = place, Escort = FindEscortNodes(statement, place) };
            case "kill":
                var map = ReadMap(words);
                // The statement names a spawn node, but the target is the type of its monster. The
                // count is read last, after map and spawn.
                var spawn = ReadNode(words, map.Nodes.npcMonsVOArray, static node => node.id, "spawn");
                return empty with
                {
                    Place = PlaceOf(map, spawn.id, spawn.position),
                    Target = spawn.monsterTypeID,
                    Count = ReadCount(words),
                };
            case "clear": return empty with { Target = ReadMap(words).Id };
            case "duel": return empty;
            default: throw statement.UnknownKeyword();
        }
    }

    MapDefinition ReadMap(WordReader words)
    {
        var map = words.Integer(min: 1);
        return maps.FirstOrDefault(other => other.Id == map) ?? throw words.Error($"There is no map {map}.");
    }

    static TaskPlace ReadPlace(MapDefinition map, WordReader words)
    {
        // Points and NPCs are searched as one list, points first, so a point wins over an NPC of
        // the same number.
        var nodes = (map.Nodes.virtualPointArray ?? []).Select(point => PlaceOf(map, point.id, point.position))
            .Concat((map.Nodes.npcBornArray ?? []).Select(npc => PlaceOf(map, npc.id, npc.position)));
        return ReadNode(words, [.. nodes], static place => place.Node, "point or npc");
    }

    EscortNodes FindEscortNodes(Statement statement, TaskPlace destination)
    {
        // Without a 'from' the left side is null, which differs from any map, so this covers both
        // a missing and a distant start. Read relies on it when it uses 'from' for an escort.
        if (from?.Place.Map != destination.Map) throw statement.Error("Expected a statement 'from' on that map above this.");
        // Only the moves of the NPC who gives the task count. First can't fail, since ReadMap has
        // found this map already.
        var moves = Array.FindAll(
            maps.First(map => map.Id == destination.Map).Nodes.npcMoveVOArray ?? [], move => move.npcBornId == from.Place.Node);
        var nodes = new EscortNodes(
            Array.Find(moves, static move => move.isFollower).id,
            Array.Find(moves, move => move.VirtualPointId == destination.Node).id);
        // An id of 0 stands for a move that wasn't found; both are needed.
        return nodes is { Follow: not 0, Arrive: not 0 }
            ? nodes
            : throw statement.Error($"Npc {from.Place.Node} needs an npc-move node that follows, and one to {destination.Node}.");
    }

    Dialogue ReadDialogue(Statement statement, WordReader words)
    {
        var map = ReadMap(words);
        var npc = ReadNode(words, map.Nodes.npcBornArray, static node => node.id, "npc");
        if (statement.Children.Count == 0) throw statement.Error("Expected the lines of a dialogue below this.");
        // Npc is the type, while the place keeps the node. Read therefore compares types when it
        // decides whether the led NPC also takes the task back.
        return new Dialogue(npc.npcTypeID, PlaceOf(map, npc.id, npc.position), [.. statement.Children.Select(ReadLine)]);
    }

    DialogueLine ReadLine(Statement line)
    {
        if (line.Keyword is not ("npc" or "player")) throw line.UnknownKeyword();
        // Accepts exactly one text after the keyword and exactly one line below with a single
        // text, such as player "你好" above an indented "Hello".
        return line is { Tokens: [_, var chinese], Children: [{ Tokens: [var english] } below] }
            ? new DialogueLine(line.Keyword == "player", AddText(below, chinese.Text, english.Text))
            : throw line.Error("Expected the Chinese text in double quotes, and the English one indented on the next line.");
    }

    /// <summary>
    /// Texts are numbered as they are read: in task 3 the title is task3.1 and the next text
    /// task3.2. Inserting a line therefore shifts the names of the later ones.
    /// </summary>
    int AddText(Statement at, string chinese, string english) =>
        sources.Texts.Add(at, LocalizedText.Create(at, $"task{id}.{++textCount}", chinese, english));
}
