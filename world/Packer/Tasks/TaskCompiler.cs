using System.Text.Json;

namespace Vorn.Packing;

/// <summary>
/// Compiles the ".tasks" source to the script task_data for the client, and to tasks.json for the server; both contain the same
/// tasks. Its texts join the catalog. The syntax is documented in Content/tasks/README.md.
/// </summary>
sealed class TaskCompiler(MapCompiler maps) : ISourceCompiler
{
    const string Kind = "tasks";

    public IReadOnlyList<string> Kinds => [Kind];

    public bool NeedsEarlierResults => true;

    public void Compile(SourceSet sources) => sources.ForSingle(Kind, source =>
    {
        var tasks = JsonSerializer.SerializeToNode(
            Statement.Parse(source).Select((task, index) => new TaskReader(index + 1, maps.Maps, sources).Read(task)),
            JsonSerializerOptions.Web)!;
        var portals = JsonSerializer.SerializeToNode(maps.Maps.SelectMany(PortalsOf), JsonSerializerOptions.Web);
        sources.EmitForServer("tasks", source, tasks);
        sources.EmitText("lua/task_data.lua", source,
            () => $"return {{ tasks = {LuaLiteral.Of(tasks)}, portals = {LuaLiteral.Of(portals)} }}");
    });

    static IEnumerable<object> PortalsOf(MapDefinition map) => (map.Nodes.transferOutVOArray ?? []).Select(portal =>
        new { Map = map.Id, portal.position.X, portal.position.Y, portal.position.Z, To = portal.toCopyID });
}
