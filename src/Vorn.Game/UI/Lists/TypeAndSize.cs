using System.Numerics;

namespace Vorn.UI;

/// <summary>A kind of entries of a queue.</summary>
/// <param name="grouptype">The panel of its cells.</param>
/// <param name="size">Of its cells, in pixels.</param>
public readonly record struct TypeAndSize(string grouptype, Vector2 size);
