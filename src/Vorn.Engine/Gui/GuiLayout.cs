using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>
/// Places controls one after another in nested rows and columns. Each takes its size at once; only the height of a row is
/// known from the pass before, so that its controls stand in its middle.
/// </summary>
sealed class GuiLayout(GuiMemory memory)
{
    /// <summary>Pixels between two controls.</summary>
    const float Spacing = 4;

    readonly List<Group> groups = [];

    public int Depth => groups.Count;

    ref Group Inner => ref CollectionsMarshal.AsSpan(groups)[^1];

    /// <summary>A component's controls start in the upper left corner of the screen.</summary>
    public void Start(int component)
    {
        groups.Clear();
        memory.BeginComponent(component);
        groups.Add(new Group(memory.Group, Vector2.Zero));
    }

    /// <param name="width">What it takes in the group around it; 0 for as much as is in it.</param>
    public void Open(bool row, float width) =>
        Open(new Group(memory.Next(ControlKind.Group), Inner.Next) { IsRow = row, Width = width });

    /// <summary>A column at a place of its own; the group around it goes on as if it weren't there.</summary>
    public void OpenAt(Vector2 place) => Open(new Group(memory.Next(ControlKind.Group), place) { Apart = true });

    public void CloseTo(int depth)
    {
        while (groups.Count > depth)
        {
            var closed = Inner;
            groups.RemoveAt(groups.Count - 1);
            memory.Of(closed.Id).Height = closed.Size.Y;
            memory.Group = Inner.Id;
            if (!closed.Apart) Inner.Take(closed.Width > 0 ? closed.Size with { X = closed.Width } : closed.Size);
        }
    }

    public Rect Take(Vector2 size)
    {
        var place = Inner.Take(size);
        return new Rect(place.X, place.Y, size.X, size.Y);
    }

    public void Skip(float pixels) => Inner.Next += Inner.IsRow ? new Vector2(pixels, 0) : new Vector2(0, pixels);

    void Open(Group group)
    {
        if (group.IsRow) group.KnownHeight = memory.Of(group.Id).Height;
        memory.Group = group.Id;
        groups.Add(group);
    }

    struct Group(ulong id, Vector2 start)
    {
        readonly Vector2 start = start;

        public ulong Id { get; } = id;
        public Vector2 Next { get; set; } = start;
        public Vector2 Size { get; private set; }
        public bool IsRow { get; init; }
        public bool Apart { get; init; }
        public float Width { get; init; }
        public float KnownHeight { get; set; }

        /// <summary>The place for something of this size.</summary>
        public Vector2 Take(Vector2 size)
        {
            var place = Next;
            Size = Vector2.Max(Size, Next + size - start);
            if (IsRow)
            {
                place.Y += Math.Max(0, MathF.Round((KnownHeight - size.Y) / 2));
                Next += new Vector2(size.X + Spacing, 0);
            }
            else
            {
                Next += new Vector2(0, size.Y + Spacing);
            }
            return place;
        }
    }
}
