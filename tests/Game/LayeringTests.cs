/*
 * Checks the dependency rules of the source tree in two ways. Project files are read as XML and
 * each reference is looked up in a table, while the sources under Core are compiled in memory
 * without the rest of their project. Both tests read the source tree on disk through Root, so they
 * need it above the folder that holds the test binaries.
 */
using System.Xml.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class LayeringTests
{
    /// <summary>
    /// Parsing the files directly brings no global usings from the build, so this text is compiled
    /// along with them.
    /// </summary>
    const string ImplicitUsings = """
        global using System;
        global using System.Collections.Generic;
        global using System.IO;
        global using System.Linq;
        global using System.Threading;
        global using System.Threading.Tasks;
        """;

    static readonly string Root = FindRoot();
    /// <summary>
    /// Must stay above AllowedReferences: static fields are initialized in textual order, and the
    /// table spreads this array.
    /// </summary>
    static readonly string[] BaseLayers = ["Vorn.Engine", "Vorn.Protocol", "Vorn.Script", "Vorn.Navigation"];

    /// <summary>A project that is not listed may reference no other project.</summary>
    static readonly Dictionary<string, string[]> AllowedReferences = new()
    {
        ["Vorn.Game"] = BaseLayers,
        ["Vorn.Client"] = [.. BaseLayers, "Vorn.Game"],
        ["Vorn.Server"] = ["Vorn.Protocol", "Vorn.Navigation"],
        ["Packer"] = [.. BaseLayers, "Vorn.Game", "Vorn.Client"],
    };

    [Fact]
    public void Projects_reference_only_lower_layers()
    {
        var references = (
            from folder in new[] { "src", "tools", "world" }
            from project in Directory.GetFiles(Path.Combine(Root, folder), "*.csproj", SearchOption.AllDirectories)
            from reference in XDocument.Load(project).Descendants("ProjectReference")
            let path = (string)reference.Attribute("Include")!
            // Code generators run during the build and are not linked.
            where !(path.Contains("/tools/") && (bool?)reference.Attribute("ReferenceOutputAssembly") == false)
            select (From: Path.GetFileNameWithoutExtension(project), To: Path.GetFileNameWithoutExtension(path))).ToArray();

        // Assert.All passes on an empty collection, so a search that finds nothing has to fail
        // here.
        Assert.NotEmpty(references);
        Assert.All(references, edge => Assert.Contains(edge.To, AllowedReferences.GetValueOrDefault(edge.From, [])));
    }

    [Fact]
    public void Core_compiles_without_the_other_folders()
    {
        var cancellation = TestContext.Current.CancellationToken;
        var game = typeof(Shared).Assembly;
        var sources = Directory.GetFiles(Path.Combine(Root, "src/Vorn.Game/Core"), "*.cs", SearchOption.AllDirectories)
            .Select(path => CSharpSyntaxTree.ParseText(File.ReadAllText(path), path: path, cancellationToken: cancellation))
            .Append(CSharpSyntaxTree.ParseText(ImplicitUsings, cancellationToken: cancellation));
        // The host lists the assemblies it can load in this property. The game's own assembly is
        // left out, or types from its other folders would still resolve through it and the test
        // would prove nothing.
        var libraries = ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
            .Where(path => path != game.Location && path != typeof(LayeringTests).Assembly.Location)
            .Select(path => MetadataReference.CreateFromFile(path));
        var options = new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary, allowUnsafe: true);

        // Takes the game assembly's name, so that internals which a library opens to that name
        // remain accessible.
        var errors = CSharpCompilation.Create(game.GetName().Name, sources, libraries, options).GetDiagnostics(cancellation)
            .Where(diagnostic => diagnostic.Severity == DiagnosticSeverity.Error).ToArray();

        Assert.True(errors.Length == 0, $"Core must not use types of other folders:\n{string.Join('\n', errors.AsEnumerable())}");
    }

    static string FindRoot()
    {
        // Walks up to the first folder with Vorn.slnx, so the depth of the output folder doesn't
        // matter.
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "Vorn.slnx"))) folder = folder.Parent!;
        return folder.FullName;
    }
}
