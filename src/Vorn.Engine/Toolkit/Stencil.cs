namespace Vorn.Engine;

/// <summary>The stencil pass operation. The values are those of the _StencilOp material property.</summary>
enum StencilOperation
{
    Keep = 0,
    Replace = 2,
}

/// <summary>
/// The stencil state of a mask or masked graphic. Each mask owns the lowest bit not used by an enclosing mask, so a graphic
/// inside n masks is drawn where the lowest n bits are set.
/// </summary>
/// <param name="Reference">Compared with the stencil, and written to it.</param>
/// <param name="ShowsColors">If false, only the stencil buffer is written.</param>
readonly record struct Stencil(int Reference, StencilOperation Operation, int ReadMask, int WriteMask, bool ShowsColors)
{
    /// <summary>Maximum mask nesting, one level per stencil bit. Deeper masks have no effect.</summary>
    public const int MaxDepth = 8;

    public const string ReferenceName = "_Stencil";
    public const string CompareName = "_StencilComp";
    public const string OperationName = "_StencilOp";
    public const string ReadMaskName = "_StencilReadMask";
    public const string WriteMaskName = "_StencilWriteMask";
    public const string ColorMaskName = "_ColorMask";

    const int Equal = (int)Comparison.Equal;

    const int AllColors = 15;

    /// <summary>For a mask, the state that clears its bit again; otherwise null.</summary>
    public Stencil? Closing => Operation == StencilOperation.Replace
        ? this with { Reference = ReadMask, ShowsColors = false }
        : null;

    /// <param name="depth">Number of enclosing masks.</param>
    public static Stencil Inside(int depth) => new(Bits(depth), StencilOperation.Keep, Bits(depth), 0, true);

    /// <inheritdoc cref="Inside"/>
    public static Stencil Opening(int depth, bool showsColors) =>
        new(Bits(depth + 1), StencilOperation.Replace, Bits(depth), 1 << depth, showsColors);

    public void ApplyTo(Material material)
    {
        material.SetFloat(ReferenceName, Reference);
        material.SetFloat(CompareName, Equal);
        material.SetFloat(OperationName, (int)Operation);
        material.SetFloat(ReadMaskName, ReadMask);
        material.SetFloat(WriteMaskName, WriteMask);
        material.SetFloat(ColorMaskName, ShowsColors ? AllColors : 0);
    }

    public static bool Owns(string property) => property
        is ReferenceName or CompareName or OperationName or ReadMaskName or WriteMaskName or ColorMaskName;

    static int Bits(int count) => (1 << count) - 1;
}
