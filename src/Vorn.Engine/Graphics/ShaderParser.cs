/*
 * Turns shader text into a Shader, or on a syntax error into a magenta one that carries the
 * message. Parse creates a parser, whose ReadSections walks the lines while ReadSection picks a
 * reader by the header's first word. The readers share lineIndex as their cursor, move it over the
 * body they consume and collect results in the parser's fields. Finish then checks what only the
 * whole text can show and groups the passes into variants.
 */
using System.Globalization;
using System.Numerics;

namespace Vorn.Engine;

/// <summary>Parses a shader file. An unindented line starts a section, and the indented lines below it are its body.</summary>
sealed class ShaderParser
{
    const int MaxKeywords = 16;

    static readonly Dictionary<string, Vector4> TextureColors = new()
    {
        ["white"] = Vector4.One,
        ["black"] = new Vector4(0, 0, 0, 1),
        ["grey"] = new Vector4(0.5f, 0.5f, 0.5f, 1),
        ["clear"] = Vector4.Zero,
        ["flat"] = new Vector4(0.5f, 0.5f, 1, 1),
    };

    readonly string[] lines;
    readonly Dictionary<string, ShaderProperty> properties = [];
    readonly Dictionary<string, GlobalKind> globals = [];
    readonly List<string> keywords = [];
    /// <summary>
    /// Names that Finish must find among the includes.
    /// </summary>
    readonly List<string> wantedIncludes = [];
    readonly List<ShaderInclude> includes = [];
    readonly List<(int Detail, ShaderPass Pass)> passes = [];

    // Holds the code before the first pass, which applies to all passes.
    readonly ShaderPass common = new();
    /// <summary>
    /// The cursor is zero-based and stays on the line being read, which error messages rely on. The
    /// detail holds for all following passes until the next "detail" line.
    /// </summary>
    int lineIndex, detail;
    string? declaredName;

    ShaderParser(string text) => lines = text.ReplaceLineEndings("\n").Split('\n');

    public static Shader Parse(string text, string name)
    {
        var parser = new ShaderParser(text);
        try
        {
            parser.ReadSections();
            return parser.Finish(name);
        }
        catch (FormatException e)
        {
            // An error in Finish comes after the last line: with 10 lines the cursor is 10, and
            // the message says 10 instead of 11. An error in an inherited shader is reported at
            // this text's "like" line.
            var line = Math.Min(parser.lineIndex + 1, parser.lines.Length);
            var fallback = new ShaderVariant(0, [new ShaderPass { Fragment = ShaderPass.Magenta }]);
            return Create([fallback], name, $"Shader '{name}', line {line}: {e.Message}");
        }
    }

    static Shader Create(ShaderVariant[] variants, string name, string? problem = null, ShaderParser? read = null)
    {
        var shader = new Shader
        {
            Name = name,
            Properties = read?.properties ?? [],
            Globals = read?.globals ?? [],
            Keywords = read?.keywords ?? [],
            Includes = read?.includes ?? [],
            Variants = variants,
            Problem = problem,
        };
        // Passes exist before their shader, so the link back is set here. Inherit parses the
        // built-in text anew each time, so no two shaders share a pass.
        foreach (var variant in variants)
        {
            foreach (var pass in variant.Passes) pass.Shader = shader;
        }
        return shader;
    }

    /// <summary>Splits a line into words, dropping any trailing comment.</summary>
    static string[] Words(string line) =>
        line.Split("//")[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);

    static bool IsEmpty(string line) => line.AsSpan().TrimStart() is [] or ['/', '/', ..];

    static float ParseFloat(string word) => float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
        ? number
        : throw new FormatException($"'{word}' is not a number");

    /// <summary>
    /// The letter test is needed because Enum.TryParse also accepts numbers such as "7". Words
    /// drops empty entries, so a word has a first character.
    /// </summary>
    static T ParseEnum<T>(string word) where T : struct, Enum =>
        char.IsLetter(word[0]) && Enum.TryParse<T>(word, ignoreCase: true, out var value)
            ? value
            : throw new FormatException($"'{word}' is not one of {string.Join(", ", Enum.GetNames<T>()).ToLowerInvariant()}");

    static bool ParseOnOff(string word) => word switch
    {
        "on" => true,
        "off" => false,
        _ => throw new FormatException($"'{word}' is neither on nor off"),
    };

    void ReadSections()
    {
        for (; lineIndex < lines.Length; lineIndex++)
        {
            if (IsEmpty(lines[lineIndex])) continue;
            // Readers consume their own bodies, so an indented line gets here only without one to
            // belong to, for example below "name".
            if (char.IsWhiteSpace(lines[lineIndex][0])) throw new FormatException("this line is outside any section");
            ReadSection(Words(lines[lineIndex]));
        }
    }

    void ReadSection(string[] header)
    {
        switch (header[0])
        {
            case "name":
                declaredName = Word(header, 1);
                break;
            case "like":
                Inherit(Word(header, 1));
                break;
            case "include":
                Include(Word(header, 1));
                break;
            case "included":
                ReadInclude(Word(header, 1));
                break;
            case "properties":
                ReadLines(ReadProperty);
                break;
            case "globals":
                ReadLines(ReadGlobal);
                break;
            case "keywords":
                keywords.AddRange(header.AsSpan(1));
                // Tests the whole list, so inherited keywords and those of earlier lines count
                // too.
                if (keywords.Count > MaxKeywords) throw new FormatException($"there are more than {MaxKeywords} keywords");
                break;
            case "detail":
                detail = (int)ParseFloat(Word(header, 1));
                break;
            case "pass":
                // The pass must be in the list before its lines are read, because ReadState
                // changes the last entry.
                passes.Add((detail, StartPass()));
                ReadLines(ReadState);
                break;
            case "shared" or "vertex" or "fragment":
                // Code before any pass becomes the default that StartPass copies; later code
                // replaces a stage of the latest pass only.
                ReadStage(header[0], passes.Count > 0 ? passes[^1].Pass : common);
                break;
            default:
                throw new FormatException($"there is no section '{header[0]}'");
        }
    }

    /// <summary>Inherits everything from a built-in shader. Code sections that follow apply to its last pass.</summary>
    void Inherit(string builtIn)
    {
        var text = ShaderLibrary.BuiltInText(builtIn) ?? throw new FormatException($"there is no built-in shader '{builtIn}'");
        var other = new ShaderParser(text);
        // Only the sections are read, without Finish. The other parser's declared name, common
        // code and current detail are not taken over.
        other.ReadSections();
        // Declaring an inherited property again is an error, whereas a global's later kind
        // replaces the earlier one.
        foreach (var (name, property) in other.properties) AddProperty(name, property);
        foreach (var (name, kind) in other.globals) globals[name] = kind;
        keywords.AddRange(other.keywords);
        includes.AddRange(other.includes);
        passes.AddRange(other.passes);
    }

    /// <summary>Leaves <see cref="lineIndex"/> on the last line of the section.</summary>
    void ReadLines(Action<string[]> read)
    {
        // Looks one line ahead, so that the loop in ReadSections steps onto the next header. Blank
        // lines and comments do not end the body, even when unindented.
        while (lineIndex + 1 < lines.Length && (IsEmpty(lines[lineIndex + 1]) || char.IsWhiteSpace(lines[lineIndex + 1][0])))
        {
            lineIndex++;
            if (!IsEmpty(lines[lineIndex])) read(Words(lines[lineIndex]));
        }
    }

    void ReadGlobal(string[] words) => globals[Word(words, 0)] = ParseEnum<GlobalKind>(Word(words, 1));

    /// <summary>The engine's own includes are built in; all others follow as "included" sections.</summary>
    void Include(string name)
    {
        if (ShaderLibrary.BuiltInText(name, ".glsl") is { } text) includes.Add(new ShaderInclude(name, text));
        else wantedIncludes.Add(name);
    }

    /// <summary>Reads a file that the packer has appended. It declares its globals as "#pragma global NAME KIND".</summary>
    void ReadInclude(string name)
    {
        var text = ReadCode().Text;
        foreach (var line in text.Split('\n'))
        {
            // The directive stays in the text; this only records the global's name and kind.
            if (Words(line) is ["#pragma", "global", .. var words]) ReadGlobal(words);
        }
        includes.Add(new ShaderInclude(name, text));
    }

    void ReadProperty(string[] words)
    {
        var kind = ParseEnum<ShaderPropertyKind>(Word(words, 1));
        var value = Vector4.Zero;
        if (kind == ShaderPropertyKind.Texture)
        {
            var color = words.Length > 2 ? words[2] : "white";
            if (!TextureColors.TryGetValue(color, out value)) throw new FormatException($"there is no plain texture '{color}'");
        }
        else
        {
            // Six words are the name, the kind and four numbers. Missing numbers stay zero: "1 2"
            // gives (1, 2, 0, 0).
            if (words.Length > 6) throw new FormatException("there are more than four numbers");
            for (var i = 2; i < words.Length; i++) value[i - 2] = ParseFloat(words[i]);
        }
        AddProperty(words[0], new ShaderProperty(kind, value));
    }

    void AddProperty(string name, ShaderProperty property)
    {
        if (!properties.TryAdd(name, property)) throw new FormatException($"'{name}' is declared twice");
    }

    /// <summary>
    /// Index is read before the pass is added, so the first gets 0, and a pass after two inherited
    /// ones gets 2.
    /// </summary>
    ShaderPass StartPass() => new()
    {
        Index = passes.Count,
        Shared = common.Shared,
        Vertex = common.Vertex,
        Fragment = common.Fragment,
    };

    void ReadState(string[] words)
    {
        var pass = passes[^1].Pass;
        // Read before the state's name is examined, so a line with a single word always fails as
        // lacking a value.
        var value = Word(words, 1);
        if (words[0] == "queue") pass.Queue = ParseEnum<DrawQueue>(value);
        else pass.State = words[0] switch
        {
            "blend" => pass.State with { Blend = ParseEnum<Blend>(value) },
            "cull" => pass.State with { Cull = ParseEnum<Cull>(value) },
            "test" => pass.State with { DepthTest = ParseEnum<Comparison>(value) },
            "write" => pass.State with { DepthWrite = ParseOnOff(value) },
            "bias" => pass.State with { DepthBias = (ParseFloat(value), ParseFloat(Word(words, 2))) },
            _ => throw new FormatException($"a pass has no '{words[0]}'"),
        };
    }

    ShaderCode ReadCode()
    {
        var first = lineIndex + 1;
        // Unlike in ReadLines, an unindented comment ends the body.
        while (lineIndex + 1 < lines.Length && (lines[lineIndex + 1].Length == 0 || char.IsWhiteSpace(lines[lineIndex + 1][0])))
        {
            lineIndex++;
        }
        return new ShaderCode(string.Join('\n', lines[first..(lineIndex + 1)]), first + 1);
    }

    void ReadStage(string stage, ShaderPass pass)
    {
        var code = ReadCode();
        if (stage == "shared") pass.Shared = code;
        else if (stage == "vertex") pass.Vertex = code;
        else pass.Fragment = code;
    }

    string Word(string[] words, int index) =>
        index < words.Length ? words[index] : throw new FormatException($"'{lines[lineIndex].Trim()}' lacks a value");

    Shader Finish(string name)
    {
        if (passes.Count == 0) throw new FormatException("it has no pass");
        // Checked only now because the "included" sections may come anywhere after the "include"
        // lines.
        if (wantedIncludes.Except(includes.Select(static include => include.Name)).FirstOrDefault() is { } missing)
        {
            throw new FormatException($"the include '{missing}' was not packed with it");
        }
        foreach (var (_, pass) in passes)
        {
            // An empty fragment section yields an empty string, not null, and so passes this test.
            if (pass.Fragment.Text == null) throw new FormatException("a pass has no fragment program");
        }
        // Shader.PassesFor relies on the ascending order. Passes with equal detail merge even when
        // apart, in reading order: A at 100, B at 300 and C at 100 become 100 with A and C, then
        // 300 with B. Each keeps its Index from the whole list.
        var variants = passes.GroupBy(entry => entry.Detail, entry => entry.Pass).OrderBy(group => group.Key)
            .Select(group => new ShaderVariant(group.Key, [.. group]));
        return Create([.. variants], declaredName ?? name, read: this);
    }
}
