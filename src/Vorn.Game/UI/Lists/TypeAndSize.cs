using System.Numerics;

namespace Vorn.UI;

/// <summary>A cell type of a queue.</summary>
/// <param name="grouptype">The name of the cell's panel.</param>
/// <param name="size">The cell size in pixels.</param>
public readonly record struct TypeAndSize(string grouptype, Vector2 size);
