using System.Globalization;
using System.Text.RegularExpressions;
using Vorn.Script;

namespace Vorn.Packing;

/// <summary>
/// Checks that every script compiles, and that the scripts and panels exist that it names. The game only logs such a mistake,
/// and then waits forever. Runs after all compilers that generate scripts.
/// </summary>
sealed partial class ScriptCheck : ISourceCompiler
{
    public const string Folder = "lua/", Kind = "lua";

    public IReadOnlyList<string> Kinds => [];

    public bool NeedsEarlierResults => true;

    /// <summary>Returns the error at the line that Lua's message starts with.</summary>
    /// <param name="pathOf">Finds the file of the chunk name in the message.</param>
    public static SourceException Locate(ScriptError error, Func<string, string> pathOf) =>
        Position().Match(error.Message) is { Success: true, Groups: var parts }
            ? new SourceException(parts["text"].Value, int.Parse(parts["line"].ValueSpan, CultureInfo.InvariantCulture))
            {
                Path = pathOf(parts["chunk"].Value),
            }
            : new SourceException(error.Message);

    public void Compile(SourceSet sources)
    {
        var ids = sources.Ids();
        var folders = sources.OfKind(Kind).Select(static script => script.Id[..^script.Name.Length]).ToHashSet();
        using var runtime = new ScriptRuntime(new ScriptOptions());
        sources.ForEach(Kind, script =>
        {
            CheckSyntax(runtime, script);
            if (script.IsGenerated) return;
            foreach (var literal in ScriptString.FindAll(script).Where(static literal => literal.IsWhole))
            {
                if (IsScript(literal) && !ids.Contains(Folder + literal.Text))
                    throw literal.Error($"There is no script '{literal.Text}'.");
                if (IsPanel(literal) && !ids.Contains(PanelSource.Folder + literal.Text))
                    throw literal.Error($"There is no panel '{literal.Text}'.");
            }
        });

        // Lists of modules to load contain names such as "pages/bag" too.
        bool IsScript(ScriptString literal) => literal.Function == "require"
            || (literal.IsListItem && ModuleName().Match(literal.Text) is { Success: true } name
                && folders.Contains(Folder + name.Groups["folder"]));
    }

    /// <summary>These functions of ui/screen.lua open a panel.</summary>
    static bool IsPanel(ScriptString literal) => literal.Function is "screen.open" or "screen.replace_all"
        || literal.Function.EndsWith(":attach", StringComparison.Ordinal);

    static void CheckSyntax(ScriptRuntime runtime, Source script)
    {
        try
        {
            runtime.Check(script.TextBytes, script.Name);
        }
        catch (ScriptError e)
        {
            throw Locate(e, _ => script.Path);
        }
    }

    [GeneratedRegex(@"^(?<chunk>[^:]+):(?<line>\d+): (?<text>.*)")]
    private static partial Regex Position();

    [GeneratedRegex(@"^(?<folder>[\w/]+/)\w+$")]
    private static partial Regex ModuleName();
}
