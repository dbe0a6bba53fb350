using System.Numerics;

namespace Vorn.Engine;

/// <summary>
/// The place of an object below its parent: position, rotation and scale, and for nodes of the 2D toolkit a <see cref="Rect"/>.
/// World values are worked out when they are asked for, so they are right at once after any write.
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

    /// <summary>Null for a plain node.</summary>
    public RectNode? Rect { get; private set; }

    /// <summary>Changes whenever the placement in the world may have changed since it was last read.</summary>
    internal int Stamp { get; private set; }

    public Vector3 LocalPosition
    {
        get
        {
            if (Rect != null) Settle();
            return localPosition;
        }
        set
        {
            localPosition = value;
            Rect?.TakePosition(value.Xy());
            Moved();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            localRotation = value;
            Moved();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            localScale = value;
            Moved();
        }
    }

    public Vector3 LocalEuler
    {
        get => localRotation.ToEuler();
        set => LocalRotation = Engine.Rotation.FromEuler(value);
    }

    /// <summary>Leads from this node's space to the world's.</summary>
    public Matrix4x4 ToWorld
    {
        get
        {
            Settle();
            return toWorld;
        }
    }

    public Vector3 Position
    {
        get => ToWorld.Translation;
        set => LocalPosition = Parent?.ToLocal(value) ?? value;
    }

    public Quaternion Rotation
    {
        get
        {
            Settle();
            return rotation;
        }
        set => LocalRotation = Parent == null ? value : Quaternion.Conjugate(Parent.Rotation) * value;
    }

    public Vector3 Euler
    {
        get => Rotation.ToEuler();
        set => Rotation = Engine.Rotation.FromEuler(value);
    }

    /// <summary>The scale in the world, along the node's own axes.</summary>
    public Vector3 Scale
    {
        get
        {
            var unturned = ToWorld * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(rotation));
            return new Vector3(unturned.M11, unturned.M22, unturned.M33);
        }
    }

    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Engine.Rotation.Look(value);
    }

    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    /// <summary>Its place among the children of its parent; a number beyond the last means the last.</summary>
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

    /// <param name="keepPlace">True keeps position, rotation and scale in the world, false the local values.</param>
    public void SetParent(Transform? parent, bool keepPlace = true)
    {
        for (var above = parent; above != null; above = above.Parent)
        {
            if (above == this) throw new ArgumentException($"'{Object.Name}' can't hang below itself.");
        }
        var former = Parent;
        var (position, turned, scale) = keepPlace ? (Position, Rotation, Scale) : default;
        Unlink();
        if (parent != null) Link(parent);
        else Object.World.RootList.Add(this);
        if (keepPlace)
        {
            Position = position;
            Rotation = turned;
            var above = parent?.Scale ?? Vector3.One;
            LocalScale = new Vector3(Share(scale.X, above.X), Share(scale.Y, above.Y), Share(scale.Z, above.Z));
        }
        Moved();
        // Told first, so that only components that ran before hear of it.
        Object.World.OrderChanged(this, former);
        Object.UpdateActivity();
    }

    /// <summary>The first node at a path of names such as "a/b" below this one, active or not.</summary>
    public Transform? Find(string path) => Find(path, alsoInactive: true);

    public Vector3 ToWorldPoint(Vector3 local) => Vector3.Transform(local, ToWorld);

    public Vector3 ToWorldDirection(Vector3 local) => Vector3.Transform(local, Rotation);

    /// <summary>A point of the world in this node's space; 0 along an axis whose scale is zero.</summary>
    public Vector3 ToLocal(Vector3 point)
    {
        var above = Parent?.ToLocal(point) ?? point;
        var unturned = Vector3.Transform(above - LocalPosition, Quaternion.Conjugate(localRotation));
        return new Vector3(
            Share(unturned.X, localScale.X), Share(unturned.Y, localScale.Y), Share(unturned.Z, localScale.Z));
    }

    public Vector3 ToLocalDirection(Vector3 direction) => Vector3.Transform(direction, Quaternion.Conjugate(Rotation));

    public void LookAt(Vector3 point) => Forward = point - Position;

    /// <summary>Turns it about one of its own axes.</summary>
    public void Turn(Vector3 axis, float degrees) =>
        LocalRotation *= Quaternion.CreateFromAxisAngle(axis.Normalized(), float.DegreesToRadians(degrees));

    /// <summary>Turns a plain node into one of the 2D toolkit; it stays where it is.</summary>
    public RectNode MakeRect()
    {
        if (Rect != null) return Rect;
        Rect = new RectNode(this);
        Rect.TakePosition(localPosition.Xy());
        Moved();
        return Rect;
    }

    internal Transform? Find(string path, bool alsoInactive)
    {
        var cut = path.IndexOf('/');
        var name = cut < 0 ? path : path[..cut];
        foreach (var child in children)
        {
            if (child.Object.Name != name || !(alsoInactive || child.Object.ActiveInHierarchy)) continue;
            var found = cut < 0 ? child : child.Find(path[(cut + 1)..], alsoInactive);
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

    internal void CopyPlace(Transform original)
    {
        (localPosition, localRotation, localScale) = (original.LocalPosition, original.localRotation, original.localScale);
        if (original.Rect != null) MakeRect().CopyFrom(original.Rect);
    }

    /// <summary>Calls for each child, also when the call takes that child away from here.</summary>
    internal void ForEachChild(Action<Transform> call)
    {
        for (var i = 0; i < children.Count;)
        {
            var child = children[i];
            call(child);
            if (i < children.Count && children[i] == child) i++;
        }
    }

    /// <summary>Notes that its place has changed, and with it that of all below.</summary>
    internal void Moved()
    {
        if (stale) return;
        stale = true;
        Stamp++;
        Rect?.Picture?.Change();
        foreach (var child in children) child.Moved();
    }

    static float Share(float whole, float part) => part == 0 ? 0 : whole / part;

    void Settle()
    {
        if (!stale) return;
        Parent?.Settle();
        if (Rect != null) localPosition = new Vector3(Rect.Settle(Parent?.Rect), localPosition.Z);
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
