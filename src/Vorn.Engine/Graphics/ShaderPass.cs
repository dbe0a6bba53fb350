namespace Vorn.Engine;

enum Blend
{
    Off,
    Alpha,
    Add,
    Multiply,

    /// <summary>For colours that are already multiplied by their alpha.</summary>
    Premultiplied,
}

/// <summary>The triangles that are not drawn. Materials store the numeric values, so keep the order.</summary>
enum Cull
{
    Back,
    Front,
    Off,
}

/// <summary>A depth or stencil comparison function. Materials store the numeric values, so keep the order.</summary>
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
    /// <summary>Grouped by material and roughly front to back, before all transparent geometry.</summary>
    Opaque,

    /// <summary>
    /// For large opaque surfaces with costly pixels that other things cover: drawn after the rest, or under software rendering
    /// between the scenery and the figures.
    /// </summary>
    Ground,

    /// <summary>By sorting order, then back to front.</summary>
    Transparent,
}

/// <summary>The fixed-function render state of a pass.</summary>
readonly record struct PassState()
{
    public Blend Blend { get; init; }
    public Cull Cull { get; init; }
    public Comparison DepthTest { get; init; } = Comparison.LessEqual;
    public bool DepthWrite { get; init; } = true;

    /// <summary>Polygon offset away from the viewer: a slope factor, and a constant in depth buffer units.</summary>
    public (float Slope, float Steps) DepthBias { get; init; }

    /// <summary>Red 8, green 4, blue 2, alpha 1.</summary>
    public int ColorMask { get; init; } = 15;

    public StencilState Stencil { get; init; }
}

/// <param name="Operation">
/// 0 keep, 1 zero, 2 replace, 3 increment, 4 decrement, 5 invert, 6 increment and wrap, 7 decrement and wrap.
/// </param>
readonly record struct StencilState(Comparison Comparison, int Operation, int Reference, int ReadMask, int WriteMask);

/// <summary>GLSL source and its first line number in the shader file.</summary>
readonly record struct ShaderCode(string Text, int Line);

/// <summary>One pass of a shader: its GLSL code and render state.</summary>
sealed class ShaderPass
{
    /// <summary>The fallback fragment code for a shader with errors.</summary>
    public static readonly ShaderCode Magenta = new("void main() { result = vec4(1, 0, 1, 1); }", 1);

    public Shader Shader { get; set; } = null!;

    /// <summary>The index among the passes of all the shader's variants.</summary>
    public int Index { get; init; }

    public DrawQueue Queue { get; set; }
    public PassState State { get; set; } = new();

    /// <summary>Code inserted before both the vertex and the fragment code.</summary>
    public ShaderCode Shared { get; set; }
    public ShaderCode Vertex { get; set; }
    public ShaderCode Fragment { get; set; }

    /// <summary>Returns the pass's state with the material's overrides applied.</summary>
    public PassState StateFor(MaterialValues values) => Shader.FixedState.Apply(State, values);
}

/// <summary>
/// The slots of the properties that control render state: stencil and colour mask, which UI masks set, and culling.
/// </summary>
readonly struct RenderStateSlots(Shader shader)
{
    readonly int reference = SlotOf(shader, Stencil.ReferenceName);
    readonly int comparison = SlotOf(shader, Stencil.CompareName);
    readonly int operation = SlotOf(shader, Stencil.OperationName);
    readonly int readMask = SlotOf(shader, Stencil.ReadMaskName);
    readonly int writeMask = SlotOf(shader, Stencil.WriteMaskName);
    readonly int colorMask = SlotOf(shader, "_ColorMask");
    readonly int cull = SlotOf(shader, "_Cull");

    public PassState Apply(in PassState state, MaterialValues values)
    {
        if (comparison < 0 && colorMask < 0 && cull < 0) return state;
        var result = state with
        {
            ColorMask = Read(values, colorMask, state.ColorMask),
            Cull = (Cull)Read(values, cull, (int)state.Cull),
        };
        var test = (Comparison)Read(values, comparison, 0);
        if (test == Comparison.Disabled) return result;
        var (readBits, writeBits) = (Read(values, readMask, 255), Read(values, writeMask, 255));
        var stencil = new StencilState(test, Read(values, operation, 0), Read(values, reference, 0), readBits, writeBits);
        return result with { Stencil = stencil };
    }

    static int SlotOf(Shader shader, string property) => shader.Find(property)?.Value ?? -1;

    static int Read(MaterialValues values, int slot, int fallback) => slot < 0 ? fallback : (int)values.Vectors[slot].X;
}
