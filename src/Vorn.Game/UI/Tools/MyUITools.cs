using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>A pointer press in screen coordinates.</summary>
/// <param name="pressEventCamera">Null if the pressed UI is not rendered through a camera.</param>
public readonly record struct PointerPress(Vector2 position, Camera? pressEventCamera);

/// <summary>Transform and scene object helpers for UI code. Nullable targets are ignored when null.</summary>
public static class MyUITools
{
    public static void StretchFull(
        RectNode? rt, float paddingLeft = 0, float paddingTop = 0, float paddingRight = 0, float paddingBottom = 0)
    {
        if (rt == null) return;
        rt.AnchorMin = Vector2.Zero;
        rt.AnchorMax = Vector2.One;
        rt.OffsetMin = new Vector2(paddingLeft, paddingBottom);
        rt.OffsetMax = new Vector2(-paddingRight, -paddingTop);
    }

    public static Vector2 GetSize(RectNode rt) => rt.Size;

    public static void SetSize(RectNode rt, Vector2 value)
    {
        rt.SetWidth(value.X);
        rt.SetHeight(value.Y);
    }

    /// <summary>Returns null if the object has no <see cref="RectNode"/>.</summary>
    public static RectNode? GetRectTransform(SceneObject? obj) => obj?.Transform.Rect;

    /// <summary>Aligns the rectangle inside its parent, at an offset from the edge. A size of 0 keeps the current size.</summary>
    public static void AlignToUnder(RectNode rt, float offset = 0, float sizeX = 0, float sizeY = 0) =>
        Align(rt, new Vector2(0.5f, 0), offset, sizeX, sizeY);

    /// <inheritdoc cref="AlignToUnder"/>
    public static void AlignToTop(RectNode rt, float offset = 0, float sizeX = 0, float sizeY = 0) =>
        Align(rt, new Vector2(0.5f, 1), offset, sizeX, sizeY);

    /// <inheritdoc cref="AlignToUnder"/>
    public static void AlignToLeft(RectNode rt, float offset = 0, float sizeX = 0, float sizeY = 0) =>
        Align(rt, new Vector2(0, 0.5f), offset, sizeX, sizeY);

    /// <inheritdoc cref="AlignToUnder"/>
    public static void AlignToRight(RectNode rt, float offset = 0, float sizeX = 0, float sizeY = 0) =>
        Align(rt, new Vector2(1, 0.5f), offset, sizeX, sizeY);

    public static Vector2 GetLocalPosPress(PointerPress data, Transform t) => data.pressEventCamera is { } camera
        ? t.ToLocalPoint(camera.ScreenToWorld(new Vector3(data.position, 0))).Xy()
        : Vector2.Zero;

    /// <summary>Returns the position with Y measured from the top of the screen.</summary>
    public static Vector2 GetPositionYDown(PointerPress eventData) =>
        eventData.position with { Y = App.Current.Screen.Height - eventData.position.Y };

    public static bool IsActive(Transform? t) => IsActive(t?.Object);

    public static bool IsActive(SceneObject? go) => go.Exists() && go.ActiveInHierarchy;

    public static void Destroy(EngineObject? obj)
    {
        switch (obj)
        {
            case SceneObject sceneObject: sceneObject.Destroy(); break;
            case Component component: component.DestroyComponent(); break;
            case Asset asset: asset.Destroy(); break;
        }
    }

    public static void SetActive(Transform? t, bool active) => SetActiveX(t?.Object, active);

    /// <summary>Does nothing if ActiveInHierarchy already has the requested value.</summary>
    public static void SetActiveX(SceneObject? t, bool active)
    {
        if (t.Exists() && t.ActiveInHierarchy != active) t.Active = active;
    }

    public static T? AddComponentX<T>(SceneObject? go) where T : Component, new() => go?.GetOrAdd<T>();

    /// <inheritdoc cref="FindChild(Transform, string, bool, bool)"/>
    public static SceneObject? FindChild(SceneObject? go, string? id, bool check_visible = false, bool raise_error = true)
    {
        if (go == null && raise_error) CustomDebug.LogError("FindChild, go is null");
        return go == null ? null : FindChild(go.Transform, id, check_visible, raise_error)?.Object;
    }

    /// <param name="id">A name, or a "/"-separated path whose segments match at any depth; "." is the transform itself.</param>
    public static Transform? FindChild(Transform t, string? id, bool check_visible = false, bool raise_error = true)
    {
        if (string.IsNullOrEmpty(id) || (check_visible && !IsActive(t))) return null;
        if (id == ".") return t;
        Transform? found = t;
        foreach (var name in id.Split('/')) found = found == null ? null : FindChildDirect(found, name, check_visible);
        if (found == null && raise_error)
        {
            var line = id.Contains('/') ? "FindChild failed, id:{0} ,parent={1}" : "FindChild failed, id:{0},parent={1}";
            CustomDebug.LogErrorFormat(line, id, t.Object.Name);
        }
        return found;
    }

    /// <inheritdoc cref="FindChild(Transform, string, bool, bool)"/>
    public static T? FindChild<T>(SceneObject? go, string? id, bool check_visible = false, bool raise_error = true)
        where T : Component => FindChild(go, id, check_visible, raise_error)?.Get<T>();

    public static bool HaveChild(SceneObject? go, string id) =>
        go?.Transform.Children.Any(child => child.Object.Name == id) == true;

    /// <summary>Destroys all direct children with this name.</summary>
    public static void DelChild(SceneObject? go, string id)
    {
        foreach (var child in go?.Transform.Children ?? [])
        {
            if (child.Object.Name == id) child.Object.Destroy();
        }
    }

    /// <summary>Breadth-first search for a descendant with this name.</summary>
    public static Transform? FindChildDirect(Transform t, string id, bool check_visible)
    {
        var toSearch = new Queue<Transform>([t]);
        while (toSearch.TryDequeue(out var node))
        {
            foreach (var child in node.Children)
            {
                if (check_visible && !IsActive(child)) continue;
                if (child.Object.Name == id) return child;
                toSearch.Enqueue(child);
            }
        }
        return null;
    }

    /// <param name="edge">Midpoint of the edge, in the parent's normalized coordinates.</param>
    static void Align(RectNode rt, Vector2 edge, float offset, float sizeX, float sizeY)
    {
        rt.AnchorMin = rt.AnchorMax = edge;
        if (sizeX > 0 && sizeY > 0) SetSize(rt, new Vector2(sizeX, sizeY));
        var inwards = Vector2.One - (edge * 2);
        rt.Position = inwards * ((rt.Size / 2) + new Vector2(offset));
    }
}
