using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Text;

namespace Vorn.Packing;

/// <summary>C# sources that replace methods of the game, compiled against the game as it is now.</summary>
sealed class PatchCode(string path, IReadOnlyList<Source> sources) : Output(path, sources)
{
    /// <summary>The game lets an assembly of this name see all that it keeps to itself.</summary>
    const string Name = "Assembly-Code";

    // Those of the packer, which stands on the whole game.
    static IEnumerable<MetadataReference> References => ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!)
        .Split(System.IO.Path.PathSeparator).Where(File.Exists).Select(static file => MetadataReference.CreateFromFile(file));

    public override byte[] Make(PackContext context)
    {
        var trees = Sources.Select(static source => CSharpSyntaxTree.ParseText(
            SourceText.From(source.Bytes, source.Bytes.Length, Encoding.UTF8), path: source.Path));
        var options = new CSharpCompilationOptions(
            OutputKind.DynamicallyLinkedLibrary, optimizationLevel: OptimizationLevel.Release, deterministic: true);
        using var code = new MemoryStream();
        var result = CSharpCompilation.Create(Name, trees, References, options).Emit(code);
        foreach (var fault in result.Diagnostics.Where(static fault => fault.Severity == DiagnosticSeverity.Error))
        {
            var place = fault.Location.GetLineSpan();
            var (line, column) = (place.StartLinePosition.Line + 1, place.StartLinePosition.Character + 1);
            context.Problems.Add(new Problem(place.Path ?? Path, line, column, fault.GetMessage()));
        }
        return code.ToArray();
    }
}
