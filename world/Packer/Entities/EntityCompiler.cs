/*
 * Turns entity statements into records for the game and timings for the server, in two passes over
 * the sources. The first pass sorts the parsed statements into shared blocks and entities; the
 * second expands the blocks, lets EntitySyntax build an EntityVO and emits it. The passes cannot
 * be merged, because an entity may use a block from a source that is parsed later. The compiled
 * entities are then checked against the tables, last of all by SkillRules.
 */
using Vorn.Core;

namespace Vorn.Packing;

/// <summary>
/// Compiles ".entity" sources to the records actor/config/entity_{id}. Runs after the compilers that generate skeletons, since
/// motion lengths come from their clips. The syntax is documented in Content/actor/config/README.md.
/// </summary>
sealed class EntityCompiler : ISourceCompiler
{
    const string Kind = "entity";

    public IReadOnlyList<string> Kinds => [Kind];

    public bool NeedsEarlierResults => true;

    public void Compile(SourceSet sources)
    {
        var blocks = new Dictionary<string, Statement>();
        var entities = new List<Statement>();
        sources.ForEach(Kind, source => Statement.Parse(source).ForEach(statement => Collect(statement, blocks, entities)));
        var content = new EntityContent(sources);
        var compiled = new Dictionary<int, EntityVO>();
        sources.ForEach(Kind, source =>
        {
            foreach (var statement in entities.Where(statement => statement.Source == source))
            {
                // Needs a new EntitySyntax per entity, since its fields gather the parts, cameras
                // and groups; a reused one would mix two entities.
                var entity = new EntitySyntax(content).Read(statement, Expand(statement, blocks, []));
                var id = entity.entityID;
                // Must come before the emits, so that a second definition of an id throws without
                // emitting anything.
                if (!compiled.TryAdd(id, entity)) throw statement.Error($"Entity {id} is defined twice.");
                sources.EmitRecord<EntityVO>($"actor/config/entity_{id}", source, () => entity);
                SkillTimings.Emit(sources, source, entity);
            }
        });
        // After a problem, an entity that failed to compile would be reported below as missing
        // too; with no entities, each table row would be.
        if (sources.Problems.Count > 0 || compiled.Count == 0) return;
        foreach (var row in sources.Tables.Rows("entityidecont").Where(row => !compiled.ContainsKey((int)row.Number("entityId"))))
        {
            sources.Problems.Add(row.ToProblem($"There is no entity {row.Text("entityId")}."));
        }
        new SkillRules(sources, compiled).Check();
    }

    static void Collect(Statement statement, Dictionary<string, Statement> blocks, List<Statement> entities)
    {
        if (statement.Keyword == "entity") entities.Add(statement);
        else if (statement.Keyword != "shared") throw statement.UnknownKeyword();
        else if (!blocks.TryAdd(ReadName(statement), statement)) throw statement.Error("A shared block has this name already.");
    }

    /// <summary>Returns the children of a statement, with each "use" replaced by the statements of its shared block.</summary>
    /// <param name="open">The statements that are being expanded, to detect cycles.</param>
    static IEnumerable<Statement> Expand(Statement parent, Dictionary<string, Statement> blocks, Statement[] open) =>
        parent.Children.SelectMany(child =>
        {
            if (child.Keyword != "use") return [child];
            var name = ReadName(child);
            var block = blocks.GetValueOrDefault(name) ?? throw child.Error($"There is no shared block '{name}'.");
            // The array holds only the blocks on the current path, so a block may be used twice
            // side by side. If a uses b and b uses a, the path grows to [a, b], and the second a
            // throws instead of recursing forever.
            return open.Contains(block) ? throw child.Error($"'{name}' uses itself.") : Expand(block, blocks, [.. open, block]);
        });

    static string ReadName(Statement statement)
    {
        var words = statement.Arguments();
        var name = words.Word();
        words.ExpectEnd();
        return name;
    }
}
