namespace Vorn.Engine;

enum Blend
{
    Off,
    Alpha,
    Add,
    Multiply,

    /// <summary>For colours that are multiplied by their alpha already.</summary>
    Premultiplied,
}

enum Cull
{
    Back,
    Front,
    Off,
}

/// <summary>When a depth or a stencil passes, compared with what is there. Materials hold these numbers.</summary>
enum Comparison
{
    Disabled,
    Never,
    Less,
    Equal,
    LessEqual,
    Greater,
    NotEqual,
    GreaterEqual,
    Always,
}

enum DrawQueue
{
    /// <summary>Front to back, before all that is transparent.</summary>
    Opaque,

    /// <summary>By sorting order, then back to front.</summary>
    Transparent,
}

/// <summary>What the hardware does around the program of a pass.</summary>
readonly record struct PassState()
{
    public Blend Blend { get; init; }
    public Cull Cull { get; init; }
    public Comparison DepthTest { get; init; } = Comparison.LessEqual;
    public bool DepthWrite { get; init; } = true;

    /// <summary>Moves the depth away from the viewer: by the surface's slope, and by the smallest steps there are.</summary>
    public (float Slope, float Steps) DepthBias { get; init; }

    /// <summary>Red 8, green 4, blue 2, alpha 1.</summary>
    public int ColorMask { get; init; } = 15;

    public StencilState Stencil { get; init; }
}

/// <param name="Operation">0 keep, 1 zero, 2 replace, 3 and 4 count up and down, 5 invert, 6 and 7 count and wrap around.</param>
readonly record struct StencilState(Comparison Comparison, int Operation, int Reference, int ReadMask, int WriteMask);

/// <summary>GLSL with the line of the file on which it begins.</summary>
readonly record struct ShaderCode(string Text, int Line);

/// <summary>One round of drawing with a shader.</summary>
sealed class ShaderPass
{
    /// <summary>Stands in for a program that has a fault.</summary>
    public static readonly ShaderCode Magenta = new("void main() { result = vec4(1, 0, 1, 1); }", 1);

    public Shader Shader { get; set; } = null!;

    /// <summary>Counts the passes of all variants of its shader.</summary>
    public int Index { get; init; }

    public DrawQueue Queue { get; set; }
    public PassState State { get; set; } = new();

    /// <summary>For both stages, before their own.</summary>
    public ShaderCode Shared { get; set; }
    public ShaderCode Vertex { get; set; }
    public ShaderCode Fragment { get; set; }

    /// <summary>Its state with what a material's values have to say about it.</summary>
    public PassState StateFor(MaterialValues values) => Shader.FixedState.Apply(State, values);
}

/// <summary>The properties of a shader that drive the hardware instead of its program: those of masks.</summary>
readonly struct FixedStatePlaces(Shader shader)
{
    readonly int reference = Place(shader, "_Stencil");
    readonly int comparison = Place(shader, "_StencilComp");
    readonly int operation = Place(shader, "_StencilOp");
    readonly int readMask = Place(shader, "_StencilReadMask");
    readonly int writeMask = Place(shader, "_StencilWriteMask");
    readonly int colorMask = Place(shader, "_ColorMask");

    public PassState Apply(in PassState state, MaterialValues values)
    {
        if (comparison < 0 && colorMask < 0) return state;
        var colors = Read(values, colorMask, state.ColorMask);
        var test = (Comparison)Read(values, comparison, 0);
        if (test == Comparison.Disabled) return state with { ColorMask = colors };
        var (masked, written) = (Read(values, readMask, 255), Read(values, writeMask, 255));
        var stencil = new StencilState(test, Read(values, operation, 0), Read(values, reference, 0), masked, written);
        return state with { ColorMask = colors, Stencil = stencil };
    }

    static int Place(Shader shader, string property) => shader.Find(property)?.Value ?? -1;

    static int Read(MaterialValues values, int place, int missing) => place < 0 ? missing : (int)values.Numbers[place].X;
}
