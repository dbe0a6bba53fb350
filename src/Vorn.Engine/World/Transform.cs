using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// An object's position, rotation and scale relative to its parent, plus a <see cref="Rect"/> for UI nodes.
/// World values are computed lazily, so they are correct immediately after any write.
/// </summary>
public sealed class Transform
{
    static readonly List<Transform> NoChildren = [];

    List<Transform> children = NoChildren;
    Vector3 localPosition;
    Quaternion localRotation = Quaternion.Identity, rotation = Quaternion.Identity;
    Vector3 localScale = Vector3.One;
    Matrix4x4 toWorld = Matrix4x4.Identity;
    // While a node is stale, all below it are.
    bool stale = true;

    internal Transform(SceneObject owner) => Object = owner;

    public SceneObject Object { get; }

    public Transform? Parent { get; private set; }

    public IReadOnlyList<Transform> Children => children;

    /// <summary>The same list, for loops that must not allocate an enumerator.</summary>
    internal List<Transform> ChildList => children;

    /// <summary>Null unless this is a UI node.</summary>
    public RectNode? Rect { get; private set; }

    /// <summary>Incremented when the world matrix may have changed since it was last read.</summary>
    internal int Version { get; private set; }

    public Vector3 LocalPosition
    {
        get
        {
            if (Rect != null) Recalculate();
            return localPosition;
        }
        set
        {
            localPosition = value;
            Rect?.SetFromLocalPosition(value.Xy());
            MarkStale();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            localRotation = value;
            MarkStale();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            localScale = value;
            MarkStale();
        }
    }

    public Vector3 LocalEuler
    {
        get => localRotation.ToEuler();
        set => LocalRotation = Engine.Rotation.FromEuler(value);
    }

    /// <summary>The local-to-world matrix.</summary>
    public Matrix4x4 LocalToWorld
    {
        get
        {
            Recalculate();
            return toWorld;
        }
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        set => LocalPosition = Parent?.ToLocalPoint(value) ?? value;
    }

    public Quaternion Rotation
    {
        get
        {
            Recalculate();
            return rotation;
        }
        set => LocalRotation = Parent == null ? value : Quaternion.Conjugate(Parent.Rotation) * value;
    }

    public Vector3 Euler
    {
        get => Rotation.ToEuler();
        set => Rotation = Engine.Rotation.FromEuler(value);
    }

    /// <summary>The world scale along the node's own axes.</summary>
    public Vector3 Scale
    {
        get
        {
            var unrotated = LocalToWorld * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(rotation));
            return new Vector3(unrotated.M11, unrotated.M22, unrotated.M33);
        }
    }

    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Engine.Rotation.Look(value);
    }

    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    /// <summary>The index among the parent's children; an assigned value is clamped to the valid range.</summary>
    public int SiblingIndex
    {
        get => Siblings.IndexOf(this);
        set
        {
            var siblings = Siblings;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            Object.World.OrderChanged(this, Parent);
        }
    }

    List<Transform> Siblings => Parent?.children ?? Object.World.RootList;

    /// <summary>Moves to the parent's origin, unrotated and at unit scale.</summary>
    public void ResetLocal()
    {
        LocalPosition = Vector3.Zero;
        LocalRotation = Quaternion.Identity;
        LocalScale = Vector3.One;
    }

    /// <param name="keepWorldTransform">True keeps the world position, rotation and scale; false keeps the local values.</param>
    public void SetParent(Transform? parent, bool keepWorldTransform = true)
    {
        for (var ancestor = parent; ancestor != null; ancestor = ancestor.Parent)
        {
            if (ancestor == this) throw new ArgumentException($"'{Object.Name}' can't be its own ancestor.");
        }
        var former = Parent;
        var (position, worldRotation, scale) = keepWorldTransform ? (Position, Rotation, Scale) : default;
        Unlink();
        if (parent != null) Link(parent);
        else Object.World.RootList.Add(this);
        if (keepWorldTransform)
        {
            Position = position;
            Rotation = worldRotation;
            var parentScale = parent?.Scale ?? Vector3.One;
            LocalScale = new Vector3(
                SafeDivide(scale.X, parentScale.X), SafeDivide(scale.Y, parentScale.Y), SafeDivide(scale.Z, parentScale.Z));
        }
        MarkStale();
        // Notify before updating activity, so that only components that were already running get the event.
        Object.World.OrderChanged(this, former);
        Object.UpdateActivity();
    }

    /// <summary>Returns the first descendant, active or not, at a path such as "a/b".</summary>
    public Transform? Find(string path) => Find(path, alsoInactive: true);

    /// <summary>Depth-first search for a name, starting with this transform itself.</summary>
    public Transform? FindDeep(string name)
    {
        if (Object.Name == name) return this;
        foreach (var child in children)
        {
            if (child.FindDeep(name) is { } found) return found;
        }
        return null;
    }

    public Vector3 ToWorldPoint(Vector3 local) => Vector3.Transform(local, LocalToWorld);

    public Vector3 ToWorldDirection(Vector3 local) => Vector3.Transform(local, Rotation);

    /// <summary>Converts a world point to local space. An axis with zero scale yields 0.</summary>
    public Vector3 ToLocalPoint(Vector3 point)
    {
        var inParent = Parent?.ToLocalPoint(point) ?? point;
        var unrotated = Vector3.Transform(inParent - LocalPosition, Quaternion.Conjugate(localRotation));
        return new Vector3(
            SafeDivide(unrotated.X, localScale.X), SafeDivide(unrotated.Y, localScale.Y), SafeDivide(unrotated.Z, localScale.Z));
    }

    public Vector3 ToLocalDirection(Vector3 direction) => Vector3.Transform(direction, Quaternion.Conjugate(Rotation));

    public void LookAt(Vector3 point) => Forward = point - Position;

    /// <summary>Rotates about an axis given in local space.</summary>
    public void Rotate(Vector3 axis, float degrees) =>
        LocalRotation *= Quaternion.CreateFromAxisAngle(axis.Normalized(), float.DegreesToRadians(degrees));

    /// <summary>Gives the node a <see cref="Rect"/> if it has none, keeping its position.</summary>
    public RectNode MakeRect()
    {
        if (Rect != null) return Rect;
        Rect = new RectNode(this);
        Rect.SetFromLocalPosition(localPosition.Xy());
        MarkStale();
        return Rect;
    }

    internal Transform? Find(ReadOnlySpan<char> path, bool alsoInactive)
    {
        var slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        foreach (var child in children)
        {
            if (!name.SequenceEqual(child.Object.Name) || !(alsoInactive || child.Object.ActiveInHierarchy)) continue;
            var found = slash < 0 ? child : child.Find(path[(slash + 1)..], alsoInactive);
            if (found != null) return found;
        }
        return null;
    }

    internal void Link(Transform parent)
    {
        if (parent.children == NoChildren) parent.children = [];
        parent.children.Add(this);
        Parent = parent;
    }

    internal void Unlink()
    {
        Siblings.Remove(this);
        Parent = null;
    }

    internal void CopyLocalValues(Transform original)
    {
        localPosition = original.LocalPosition;
        localRotation = original.localRotation;
        localScale = original.localScale;
        if (original.Rect != null) MakeRect().CopyFrom(original.Rect);
    }

    /// <summary>Visits each child; the callback may remove that child.</summary>
    internal void ForEachChild(Action<Transform> call)
    {
        for (var i = 0; i < children.Count;)
        {
            var child = children[i];
            call(child);
            if (i < children.Count && children[i] == child) i++;
        }
    }

    /// <summary>Marks the world values of this node and its descendants as stale.</summary>
    internal void MarkStale()
    {
        if (stale) return;
        stale = true;
        Version++;
        Rect?.Batcher?.MarkDirty();
        foreach (var child in children) child.MarkStale();
    }

    static float SafeDivide(float value, float divisor) => divisor == 0 ? 0 : value / divisor;

    void Recalculate()
    {
        if (!stale) return;
        Parent?.Recalculate();
        if (Rect != null) localPosition = new Vector3(Rect.Recalculate(Parent?.Rect), localPosition.Z);
        toWorld = Matrix4x4.CreateScale(localScale) * Matrix4x4.CreateFromQuaternion(localRotation);
        toWorld.Translation = localPosition;
        rotation = localRotation;
        if (Parent != null)
        {
            toWorld *= Parent.toWorld;
            rotation = Parent.rotation * localRotation;
        }
        stale = false;
    }
}
