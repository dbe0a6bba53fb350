namespace Vorn.Engine;

/// <summary>Plain areas over the text of a field: caret, selection, and the line below what is still being composed.</summary>
sealed class InputMarks : Graphic
{
    readonly List<(Rect Area, Color32 Color)> areas = [];

    public void Clear()
    {
        if (areas.Count == 0) return;
        areas.Clear();
        MarkVerticesDirty();
    }

    public void Add(Rect area, Color32 color)
    {
        areas.Add((area, color));
        MarkVerticesDirty();
    }

    protected override void Populate(Geometry into)
    {
        foreach (var (area, color) in areas)
        {
            into.AddQuad(Rect.Between(SnapToPixel(area.Min), SnapToPixel(area.Max)), default, color);
        }
    }
}
