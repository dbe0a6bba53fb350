using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>
/// Lays out controls in nested rows and columns in a single pass. Only a row's height comes from the previous pass, so that
/// its controls can be centred vertically.
/// </summary>
sealed class GuiLayout(GuiMemory memory)
{
    /// <summary>Pixels between two controls.</summary>
    const float Spacing = 4;

    readonly List<Group> groups = [];

    public int Depth => groups.Count;

    ref Group Current => ref CollectionsMarshal.AsSpan(groups)[^1];

    /// <summary>A component's controls start in the upper left corner of the screen.</summary>
    public void Start(int component)
    {
        groups.Clear();
        memory.BeginComponent(component);
        groups.Add(new Group(memory.Group, Vector2.Zero));
    }

    /// <param name="width">Width reserved in the parent group; 0 fits the content.</param>
    public void Open(bool row, float width) =>
        Open(new Group(memory.NextId(ControlKind.Group), Current.Next) { IsRow = row, Width = width });

    /// <summary>Opens a column at an absolute position. It takes no space in the parent group.</summary>
    public void OpenAt(Vector2 position) => Open(new Group(memory.NextId(ControlKind.Group), position) { IsAbsolute = true });

    public void CloseTo(int depth)
    {
        while (groups.Count > depth)
        {
            var closed = Current;
            groups.RemoveAt(groups.Count - 1);
            memory.StateOf(closed.Id).Height = closed.Size.Y;
            memory.Group = Current.Id;
            if (!closed.IsAbsolute) Current.Take(closed.Width > 0 ? closed.Size with { X = closed.Width } : closed.Size);
        }
    }

    public Rect Reserve(Vector2 size)
    {
        var position = Current.Take(size);
        return new Rect(position.X, position.Y, size.X, size.Y);
    }

    public void Skip(float pixels) => Current.Next += Current.IsRow ? new Vector2(pixels, 0) : new Vector2(0, pixels);

    void Open(Group group)
    {
        if (group.IsRow) group.PreviousHeight = memory.StateOf(group.Id).Height;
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
        public bool IsAbsolute { get; init; }
        public float Width { get; init; }
        public float PreviousHeight { get; set; }

        /// <summary>Reserves space and returns its upper left corner.</summary>
        public Vector2 Take(Vector2 size)
        {
            var position = Next;
            Size = Vector2.Max(Size, Next + size - start);
            if (IsRow)
            {
                position.Y += Math.Max(0, MathF.Round((PreviousHeight - size.Y) / 2));
                Next += new Vector2(size.X + Spacing, 0);
            }
            else
            {
                Next += new Vector2(0, size.Y + Spacing);
            }
            return position;
        }
    }
}
