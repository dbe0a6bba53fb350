using System.Reflection;

namespace Vorn.Engine;

/// <summary>Marks a component member that is loaded from templates and copied when its object is copied.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class SavedAttribute : Attribute;

/// <summary>An accessor for one <see cref="SavedAttribute"/> member, to copy it or to set it from a template.</summary>
abstract class SavedMember(string name, Type type)
{
    const BindingFlags Declared =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    public string Name { get; } = name;
    public Type Type { get; } = type;

    public abstract void Copy(Component from, Component to, CopyMap map);

    public abstract void Set(Component component, object? value);

    /// <summary>Returns the saved members of a class and its base classes, base members first.</summary>
    public static SavedMember[] Of(Type type)
    {
        var found = new List<SavedMember>();
        for (var level = type; level != typeof(EngineObject); level = level.BaseType!)
        {
            var members = level.GetMembers(Declared).Where(member => member.IsDefined(typeof(SavedAttribute))).Select(Create);
            found.InsertRange(0, members);
        }
        return [.. found];
    }

    static SavedMember Create(MemberInfo member)
    {
        if (member is FieldInfo field) return new SavedField(field);
        var property = (PropertyInfo)member;
        var kind = typeof(SavedProperty<,>).MakeGenericType(property.DeclaringType!, property.PropertyType);
        return (SavedMember)Activator.CreateInstance(kind, property)!;
    }
}

sealed class SavedField(FieldInfo field) : SavedMember(field.Name, field.FieldType)
{
    public override void Copy(Component from, Component to, CopyMap map) => field.SetValue(to, map.Remap(field.GetValue(from)));

    public override void Set(Component component, object? value) => field.SetValue(component, value);
}

sealed class SavedProperty<TComponent, T>(PropertyInfo property) : SavedMember(property.Name, typeof(T))
    where TComponent : Component
{
    readonly Func<TComponent, T> get = property.GetMethod!.CreateDelegate<Func<TComponent, T>>();
    readonly Action<TComponent, T> set = property.SetMethod!.CreateDelegate<Action<TComponent, T>>();

    public override void Copy(Component from, Component to, CopyMap map)
    {
        var value = get((TComponent)from);
        set((TComponent)to, typeof(T).IsValueType ? value : (T)map.Remap(value)!);
    }

    public override void Set(Component component, object? value) => set((TComponent)component, (T)value!);
}

/// <summary>Maps original objects to their copies, so that references within a hierarchy point into its copy.</summary>
sealed class CopyMap
{
    readonly Dictionary<object, object> copies = [];

    public void Add(object original, object copy) => copies.Add(original, copy);

    public object? Remap(object? value) => value switch
    {
        null => null,
        EngineObject or Transform => copies.GetValueOrDefault(value, value),
        // Arrays and lists are not shared: the copy gets its own.
        Array array => CopyArray(array),
        System.Collections.IList list => CopyList(list),
        _ => value,
    };

    Array CopyArray(Array original)
    {
        if (original.Length == 0) return original;
        var copy = (Array)original.Clone();
        if (copy is not object?[] references) return copy;
        for (var i = 0; i < references.Length; i++) references[i] = Remap(references[i]);
        return copy;
    }

    System.Collections.IList CopyList(System.Collections.IList original)
    {
        var copy = (System.Collections.IList)Activator.CreateInstance(original.GetType())!;
        foreach (var item in original) copy.Add(Remap(item));
        return copy;
    }
}
