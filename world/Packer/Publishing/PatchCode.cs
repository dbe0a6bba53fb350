using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Text;

namespace Vorn.Packing;

/// <summary>Compiles a code patch: C# sources that replace game methods, built against the current game assemblies.</summary>
sealed class PatchCode(string path, IReadOnlyList<Source> sources) : Output(path, sources)
{
    /// <summary>The game grants InternalsVisibleTo to this assembly name.</summary>
    const string Name = "Assembly-Code";

    // The packer's own assemblies, which include the whole game.
    static IEnumerable<MetadataReference> References => ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!)
        .Split(System.IO.Path.PathSeparator).Where(File.Exists).Select(static file => MetadataReference.CreateFromFile(file));

    public override byte[] Build(PackContext context)
    {
        var trees = Sources.Select(static source => CSharpSyntaxTree.ParseText(
            SourceText.From(source.Bytes, source.Bytes.Length, Encoding.UTF8), path: source.Path));
        var options = new CSharpCompilationOptions(
            OutputKind.DynamicallyLinkedLibrary, optimizationLevel: OptimizationLevel.Release, deterministic: true);
        using var code = new MemoryStream();
        var result = CSharpCompilation.Create(Name, trees, References, options).Emit(code);
        foreach (var error in result.Diagnostics.Where(static error => error.Severity == DiagnosticSeverity.Error))
        {
            var span = error.Location.GetLineSpan();
            var (line, column) = (span.StartLinePosition.Line + 1, span.StartLinePosition.Character + 1);
            context.Problems.Add(new Problem(span.Path ?? Path, line, column, error.GetMessage()));
        }
        return code.ToArray();
    }
}
