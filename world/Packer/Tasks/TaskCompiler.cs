using System.Text;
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

    public void Compile(SourceSet sources)
    {
        // After an error, maps are missing, and each task would only report that again.
        if (sources.Problems.Count == 0) sources.ForEach(Kind, source => Compile(sources, source));
    }

    static IEnumerable<object> PortalsOf(MapDefinition map) => (map.Nodes.transferOutVOArray ?? []).Select(portal =>
        new { Map = map.Id, portal.position.X, portal.position.Y, portal.position.Z, To = portal.toCopyID });

    void Compile(SourceSet sources, Source source)
    {
        if (source != sources.OfKind(Kind)[0]) throw new SourceException("A world has only one tasks file.");
        var tasks = JsonSerializer.SerializeToNode(
            Statement.Parse(source).Select((task, index) => new TaskReader(index + 1, maps.Maps, sources.Texts).Read(task)),
            JsonSerializerOptions.Web)!;
        var portals = JsonSerializer.SerializeToNode(maps.Maps.SelectMany(PortalsOf), JsonSerializerOptions.Web);
        sources.EmitJson($"{WorldFileWriter.Folder}tasks.file.json", source, tasks);
        sources.Emit("lua/task_data.lua", source, () =>
            Encoding.UTF8.GetBytes($"return {{ tasks = {LuaLiteral.Of(tasks)}, portals = {LuaLiteral.Of(portals)} }}"));
    }
}
