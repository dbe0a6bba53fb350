using System.Text.Json;

namespace Vorn.Packing;

/// <summary>
/// Compiles the ".looks" source to the script look_data for the client, and to looks.json for the server. The syntax is
/// documented in Content/looks/README.md.
/// </summary>
sealed class LookCompiler : ISourceCompiler
{
    const string Kind = "looks";

    public IReadOnlyList<string> Kinds => [Kind];

    public bool NeedsEarlierResults => true;

    /// <inheritdoc cref="LookReader.ScriptRows"/>
    public IReadOnlyList<ScriptRow> ScriptRows { get; private set; } = [];

    public void Compile(SourceSet sources) => sources.ForSingle(Kind, source =>
    {
        var reader = new LookReader(sources);
        reader.Read(Statement.Parse(source));
        ScriptRows = reader.ScriptRows;
        var items = JsonSerializer.SerializeToNode(reader.Items, JsonSerializerOptions.Web)!;
        var models = JsonSerializer.SerializeToNode(reader.Models, JsonSerializerOptions.Web);
        sources.EmitForServer("looks", source, items);
        sources.EmitText("lua/look_data.lua", source,
            () => $"return {{ items = {LuaLiteral.Of(items)}, models = {LuaLiteral.Of(models)} }}");
    });
}
