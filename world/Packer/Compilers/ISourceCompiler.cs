namespace Vorn.Packing;

/// <summary>
/// Turns authored sources, such as a figure or a scene layout, into the plain sources that map to one asset each: meshes,
/// materials, templates, records. Those are then checked and packed exactly like hand-written ones.
/// </summary>
interface ISourceCompiler
{
    /// <summary>The kinds of source that only this compiler reads; they are not packed themselves.</summary>
    IReadOnlyList<string> Kinds { get; }

    /// <summary>True skips this compiler after an error, because the assets or rows that it checks may be missing.</summary>
    bool NeedsEarlierResults => false;

    /// <summary>
    /// Runs on every pack, so it only parses and checks. Expensive work belongs in the function passed to
    /// <see cref="SourceSet.Bake"/>.
    /// </summary>
    void Compile(SourceSet sources);
}
