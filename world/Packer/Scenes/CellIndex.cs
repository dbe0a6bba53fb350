/*
 * Hashes rectangles into square cells, so that a point query reads one list and not every item.
 * Add files the item under each cell its bounds touch, which lets Near do a single lookup; callers
 * make the exact test.
 */
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>A spatial hash of the ground plane: finds the items whose bounds may contain a point.</summary>
sealed class CellIndex<T>
{
    const float CellSize = 2;

    readonly Dictionary<(int, int), List<T>> cells = [];
    readonly List<T> none = [];

    public void Add(Rect bounds, T item)
    {
        var ((left, bottom), (right, top)) = (CellOf(bounds.Min), CellOf(bounds.Max));
        for (var row = bottom; row <= top; row++)
        {
            for (var column = left; column <= right; column++)
            {
                if (!cells.TryGetValue((column, row), out var items)) cells[(column, row)] = items = [];
                items.Add(item);
            }
        }
    }

    /// <summary>
    /// This hands out the index's own list or the shared empty one, so callers must only read it.
    /// </summary>
    public List<T> Near(Vector2 point) => cells.GetValueOrDefault(CellOf(point), none);

    /// <summary>
    /// Floor, unlike a plain cast, keeps -0.5 out of cell 0: it lands in cell -1.
    /// </summary>
    static (int, int) CellOf(Vector2 point) => ((int)MathF.Floor(point.X / CellSize), (int)MathF.Floor(point.Y / CellSize));
}
