using System.Text;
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

    public void Compile(SourceSet sources) => sources.ForEach(Kind, source =>
    {
        if (source != sources.OfKind(Kind)[0]) throw new SourceException("A world has only one looks file.");
        var reader = new LookReader(sources);
        reader.Read(Statement.Parse(source));
        var items = JsonSerializer.SerializeToNode(reader.Items, JsonSerializerOptions.Web)!;
        var models = JsonSerializer.SerializeToNode(reader.Models, JsonSerializerOptions.Web);
        sources.EmitJson($"{WorldFileWriter.Folder}looks.file.json", source, items);
        sources.Emit("lua/look_data.lua", source, () =>
            Encoding.UTF8.GetBytes($"return {{ items = {LuaLiteral.Of(items)}, models = {LuaLiteral.Of(models)} }}"));
    });
}
