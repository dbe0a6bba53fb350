namespace Vorn.Engine;

/// <summary>What is done to the stencil where a pixel is drawn. The values are those of the material property.</summary>
enum StencilOperation
{
    Keep = 0,
    Replace = 2,
}

/// <summary>
/// How a graphic minds or changes the stencil. Each mask owns one bit, the lowest that no mask around it uses, so that what
/// lies in n masks is drawn where the lowest n bits are set.
/// </summary>
/// <param name="Reference">Compared with the stencil, and written to it.</param>
/// <param name="ShowsColors">False changes the stencil only.</param>
readonly record struct Stencil(int Reference, StencilOperation Operation, int ReadMask, int WriteMask, bool ShowsColors)
{
    /// <summary>As many masks as the stencil has bits can lie in each other; deeper ones cut nothing off.</summary>
    public const int MaxDepth = 8;

    public const string ReferenceName = "_Stencil";
    public const string CompareName = "_StencilComp";
    public const string OperationName = "_StencilOp";
    public const string ReadMaskName = "_StencilReadMask";
    public const string WriteMaskName = "_StencilWriteMask";
    public const string ColorMaskName = "_ColorMask";

    /// <summary>The value of the compare property that draws where reference and stencil are equal.</summary>
    const int Equal = 3;

    const int AllColors = 15;

    /// <summary>For a mask: clears again what it has set. Null for others.</summary>
    public Stencil? Closing => Operation == StencilOperation.Replace
        ? this with { Reference = ReadMask, ShowsColors = false }
        : null;

    /// <param name="depth">How many masks there are around it; at least one.</param>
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
