/*
 * Collects the bound members of marked symbols, reports the unusable ones as compile errors and
 * writes the wrappers for the rest into one generated source file.
 */
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Vorn.Binding;

/// <summary>Generates the script bindings for types and members marked [ForScripts].</summary>
[Generator]
public sealed class BindingGenerator : IIncrementalGenerator
{
    const string AttributeName = "Vorn.Script.ForScriptsAttribute";

    static readonly DiagnosticDescriptor Unusable = new(
        "VORN001", "Scripts can't use this", "Scripts can't use {0}: {1}", "Binding", DiagnosticSeverity.Error, true);

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        // One symbol can yield several members. Flattening them before Collect lets the generator
        // compare BoundMember records by value, whereas two ImmutableArrays are equal only if they
        // share the same underlying array.
        var members = context.SyntaxProvider
            .ForAttributeWithMetadataName(
                AttributeName, static (_, _) => true,
                static (found, _) => MemberReader.Read(found.TargetSymbol).ToImmutableArray())
            .SelectMany(static (found, _) => found)
            .Collect();
        context.RegisterSourceOutput(members, Write);
    }

    static void Write(SourceProductionContext context, ImmutableArray<BoundMember> members)
    {
        if (members.Length == 0) return;
        foreach (var member in members.Where(static member => member.Problem.Length > 0))
        {
            context.ReportDiagnostic(Diagnostic.Create(Unusable, null, $"{member.Class}.{member.Name}", member.Problem));
        }
        // Members with a problem must stay out, because their bodies may contain a bare "default"
        // where no conversion exists.
        context.AddSource("ScriptBinding.g.cs", BindingWriter.Write(members.Where(static member => member.Problem.Length == 0)));
    }
}
