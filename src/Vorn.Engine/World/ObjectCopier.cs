/*
 * Clones an object hierarchy in two passes that share one CopyMap. CopyTree builds the objects and
 * components and records each pair, then CopyMembers walks both trees in step and copies saved
 * values. Copy finally attaches the result to its parent.
 */
namespace Vorn.Engine;

static class ObjectCopier
{
    // Other code recovers the template's name by removing the last seven characters, or everything from the bracket on.
    const string Suffix = "(Copy1)";

    public static SceneObject Copy(SceneObject original, Transform? parent)
    {
        var map = new CopyMap();
        var copy = CopyTree(original, map);
        copy.Name += Suffix;
        CopyMembers(original, copy, map);
        // Must come last: SetParent updates activity, which refreshes the components, and they
        // need their saved values by then.
        copy.Transform.SetParent(parent, keepWorldTransform: false);
        return copy;
    }

    /// <summary>Creates all objects and components before members are copied, so every reference can be remapped.</summary>
    static SceneObject CopyTree(SceneObject original, CopyMap map)
    {
        var copy = new SceneObject(original.World, original.Name) { Layer = original.Layer, Tag = original.Tag };
        map.Add(original, copy);
        map.Add(original.Transform, copy.Transform);
        copy.Transform.CopyLocalValues(original.Transform);
        foreach (var component in original.Components)
        {
            var componentCopy = (Component)Activator.CreateInstance(component.GetType())!;
            map.Add(component, componentCopy);
            copy.Attach(componentCopy);
        }
        // Link appends, so children keep the original's order, which CopyMembers relies on to pair
        // them by index.
        foreach (var child in original.Transform.Children) CopyTree(child.Object, map).Transform.Link(copy.Transform);
        return copy;
    }

    static void CopyMembers(SceneObject original, SceneObject copy, CopyMap map)
    {
        for (var i = 0; i < original.Components.Count; i++)
        {
            var component = original.Components[i];
            // References to anything within the copied tree are remapped to its copy; references
            // to outside objects stay as they are.
            foreach (var member in component.Type.Saved) member.Copy(component, copy.Components[i], map);
        }
        for (var i = 0; i < original.Transform.Children.Count; i++)
        {
            CopyMembers(original.Transform.Children[i].Object, copy.Transform.Children[i].Object, map);
        }
        // Sets only the flag, so nothing starts before the whole tree is filled in.
        copy.SetOwnActive(original.Active);
    }
}
