/*
 * Builds a tree of scene objects from JSON in two passes. ReadNode walks the tree recursively,
 * sets each node's own values, attaches its components and queues their members in pendingMembers.
 * Once all nodes exist, Read runs SetMembers over that queue, and ResolveReference can find any
 * node from the root. One instance serves one template and holds its input, root and queue. Steps
 * are wrapped in input.Try at several levels, so that a failure it catches costs only the member
 * or node concerned.
 */
using System.Numerics;
using System.Text.Json;

namespace Vorn.Engine;

/// <summary>
/// The bundle format of a template: JSON in which each node has "name", "active", "layer", "tag", "position", "rotation"
/// (degrees), "scale", "rect" and "children", plus its components by class name, each with its saved members. An asset
/// member holds an asset reference. An object or component member holds the path of a node in the same template,
/// relative to the root ("." for the root itself).
/// </summary>
sealed class TemplateFormat
{
    /// <summary>
    /// These names are matched with exact case and before component names. A scale may be a single
    /// number: 2 gives (2, 2, 2).
    /// </summary>
    static readonly Dictionary<string, Action<SceneObject, JsonElement, AssetInput>> NodeMembers = new()
    {
        ["name"] = static (node, value, _) => node.Name = value.GetString()!,
        ["active"] = static (node, value, _) => node.SetOwnActive(value.GetBoolean()),
        ["layer"] = static (node, value, input) => node.Layer = input.Get<Layers>(value),
        ["tag"] = static (node, value, _) => node.Tag = value.GetString()!,
        ["position"] = static (node, value, input) => node.Transform.LocalPosition = input.Get<Vector3>(value),
        ["rotation"] = static (node, value, input) => node.Transform.LocalEuler = input.Get<Vector3>(value),
        ["scale"] = static (node, value, input) => node.Transform.LocalScale =
            value.ValueKind == JsonValueKind.Number ? new Vector3(value.GetSingle()) : input.Get<Vector3>(value),
    };

    /// <summary>
    /// Members apply in the order of the JSON, so "anchorMin" after "anchor" changes only the lower
    /// corner, while "anchor" after "anchorMin" overwrites it.
    /// </summary>
    static readonly Dictionary<string, Action<RectNode, Vector2>> RectMembers = new()
    {
        ["anchor"] = static (rect, value) => rect.AnchorMin = rect.AnchorMax = value,
        ["anchorMin"] = static (rect, value) => rect.AnchorMin = value,
        ["anchorMax"] = static (rect, value) => rect.AnchorMax = value,
        ["pivot"] = static (rect, value) => rect.Pivot = value,
        ["position"] = static (rect, value) => rect.Position = value,
        ["size"] = static (rect, value) => rect.SizeDelta = value,
    };

    readonly AssetInput input;
    /// <summary>
    /// Node paths in references are resolved from here.
    /// </summary>
    readonly SceneObject root;
    // Members may refer to later nodes, so they are set after the whole tree is built.
    readonly List<(Component Component, JsonElement Members)> pendingMembers = [];

    TemplateFormat(AssetInput input)
    {
        this.input = input;
        root = input.App.World.CreateTemplate(input.Name);
    }

    public static SceneObject Read(AssetInput input)
    {
        // The queued members are elements of this document and can't be read once it is disposed,
        // so the second pass must finish inside this method.
        using var json = input.ReadJson();
        var reader = new TemplateFormat(input);
        reader.ReadNode(reader.root, json.RootElement);
        foreach (var (component, members) in reader.pendingMembers)
        {
            input.Try(members, () => reader.SetMembers(component, members));
        }
        return reader.root;
    }

    void ReadNode(SceneObject node, JsonElement json)
    {
        foreach (var member in json.EnumerateObject())
        {
            if (member.Name != "children") input.Try(member.Value, () => ReadMember(node, member.Name, member.Value));
        }
        // Children are read last because they inherit the node's layer.
        if (json.TryGetProperty("children", out var children)) input.Try(children, () => ReadChildren(node, children));
    }

    /// <summary>
    /// A name that is neither a node member nor "rect" is taken for a component class. An object
    /// adds one component, and an array adds one per item, so two items attach two components of
    /// that class.
    /// </summary>
    void ReadMember(SceneObject node, string name, JsonElement value)
    {
        if (NodeMembers.TryGetValue(name, out var set)) set(node, value, input);
        else if (name == "rect") ReadRect(node.Transform.MakeRect(), value);
        else if (value.ValueKind != JsonValueKind.Array) AddComponent(node, name, value);
        else foreach (var item in value.EnumerateArray()) AddComponent(node, name, item);
    }

    void ReadChildren(SceneObject parent, JsonElement json)
    {
        foreach (var item in json.EnumerateArray())
        {
            var child = new SceneObject(parent.World, "") { Layer = parent.Layer };
            // The child is linked before it is read, so it stays in the tree, with whatever was
            // set, even if reading it fails.
            child.Transform.Link(parent.Transform);
            input.Try(item, () => ReadNode(child, item));
        }
    }

    void ReadRect(RectNode rect, JsonElement json)
    {
        foreach (var member in json.EnumerateObject())
        {
            input.Try(member.Value, () =>
            {
                var set = RectMembers.GetValueOrDefault(member.Name) ??
                    throw new InvalidDataException($"A rect has no '{member.Name}'.");
                set(rect, input.Get<Vector2>(member.Value));
            });
        }
    }

    /// <summary>
    /// Attaches the component at once, so that references can find it, but only queues its values.
    /// A misspelt node member also ends up here and is reported as an unknown component.
    /// </summary>
    void AddComponent(SceneObject node, string name, JsonElement members)
    {
        var component = input.App.Bundles.Types.CreateComponent(name) ??
            throw new InvalidDataException($"There is no component '{name}'.");
        node.Attach(component);
        pendingMembers.Add((component, members));
    }

    /// <summary>
    /// Only members named in the JSON are set; the others keep the values the component was created
    /// with.
    /// </summary>
    void SetMembers(Component component, JsonElement json)
    {
        foreach (var member in json.EnumerateObject())
        {
            input.Try(member.Value, () =>
            {
                var saved = component.Type.Saved.FirstOrDefault(saved => NamesMatch(saved.Name, member.Name)) ??
                    throw new InvalidDataException($"{component.GetType().Name} has no '{member.Name}'.");
                saved.Set(component, ReadValue(member.Value, saved.Type));
            });
        }
    }

    // Templates spell member names in camelCase.
    static bool NamesMatch(string member, string written) => member.Equals(written, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Handles references itself, alone or as elements of an array or a list, because resolving
    /// them needs the template's tree. All other types go to the input's general conversion.
    /// </summary>
    object? ReadValue(JsonElement json, Type type)
    {
        if (IsReference(type)) return json.ValueKind == JsonValueKind.Null ? null : ResolveReference(json.GetString()!, type);
        if (type.IsArray && IsReference(type.GetElementType()!)) return ReadArray(json, type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) && IsReference(type.GetGenericArguments()[0]))
        {
            // ReadArray's declared return type matters: an Array is passed as the one constructor
            // argument, the sequence to copy. An object[] would be spread out into separate
            // arguments.
            return Activator.CreateInstance(type, ReadArray(json, type.GetGenericArguments()[0]));
        }
        return input.Get(json, type);
    }

    /// <summary>
    /// Creates an array of the exact element type, as both an array member and the constructor of
    /// List&lt;T&gt; require. Null elements stay null.
    /// </summary>
    Array ReadArray(JsonElement json, Type type)
    {
        var array = Array.CreateInstance(type, json.GetArrayLength());
        for (var i = 0; i < array.Length; i++) array.SetValue(ReadValue(json[i], type), i);
        return array;
    }

    static bool IsReference(Type type) => type.IsAssignableTo(typeof(EngineObject)) || type == typeof(Transform);

    /// <summary>
    /// The member's type decides what the string means: for an asset type it is looked up through
    /// the input, otherwise it is a node path.
    /// </summary>
    object? ResolveReference(string reference, Type type)
    {
        if (type.IsAssignableTo(typeof(Asset))) return input.Find(reference, type);
        var node = (reference == "." ? root.Transform : root.Transform.Find(reference)) ??
            throw new InvalidDataException($"This template has no node '{reference}'.");
        if (type == typeof(Transform)) return node;
        if (type == typeof(SceneObject)) return node.Object;
        // If the node has several matching components, the first one is taken. A component of a
        // derived class matches too.
        return node.Object.Components.FirstOrDefault(type.IsInstanceOfType) ??
            throw new InvalidDataException($"Its node '{reference}' has no {type.Name}.");
    }
}
