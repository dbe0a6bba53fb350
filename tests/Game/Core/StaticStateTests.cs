/*
 * Searches the assembly that holds Shared for static fields whose value could change, and fails
 * with their names. The test collects each type's own static fields by reflection and accepts one
 * that is not a constant only if it is readonly and IsImmutable approves its declared type.
 * IsImmutable walks recursively through instance fields and base types, and IsListed ends that
 * walk at framework types known by name.
 */
using System.Collections.Frozen;
using System.Collections.Immutable;
using System.Reflection;
using System.Runtime.CompilerServices;
using Vorn.Core;

namespace Vorn.Game.Tests.Core;

public sealed class StaticStateTests
{
    /// <summary>
    /// DeclaredOnly leaves inherited fields out of each lookup, which is why IsImmutable has to
    /// visit the base type itself.
    /// </summary>
    const BindingFlags OwnFields = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Framework types that are immutable if their type arguments are.</summary>
    static readonly FrozenSet<string> ImmutableTypes = FrozenSet.Create(
        "System.String", "System.Type", "System.Text.Encoding", "System.Text.CompositeFormat",
        "System.Text.RegularExpressions.Regex", "System.Globalization.CultureInfo", "System.Buffers.SearchValues`1",
        "System.Collections.Generic.IEqualityComparer`1", "System.Collections.Generic.IComparer`1",
        typeof(FrozenDictionary<,>).FullName!, typeof(FrozenSet<>).FullName!, typeof(ImmutableArray<>).FullName!);

    [Fact]
    public void No_mutable_static_state_exists_outside_Shared()
    {
        var faults = from type in typeof(Shared).Assembly.GetTypes()
                     where type != typeof(Shared) && type.DeclaringType != typeof(Shared) && !IsCompilerGenerated(type)
                     from field in type.GetFields(OwnFields | BindingFlags.Static)
                     where !field.IsLiteral && !(field.IsInitOnly && IsImmutable(field.FieldType, []))
                     select $"{type}.{field.Name}";
        Assert.True(!faults.Any(), $"""
            These static fields can change, so that tests and a return to the login find what others left:
              {string.Join("\n  ", faults)}
            Keep what changes in a class of its own behind Shared.Of<T>(). A table that never changes is a readonly
            ImmutableArray, FrozenDictionary or FrozenSet.
            """);
    }

    static bool IsCompilerGenerated(Type type) =>
        type.IsDefined(typeof(CompilerGeneratedAttribute), false)
        || (type.DeclaringType is { } outer && IsCompilerGenerated(outer));

    /// <param name="within">The types currently being checked, to stop at recursive types.</param>
    static bool IsImmutable(Type type, ImmutableHashSet<Type> within)
    {
        // A type already on the path counts as immutable. For a class Node with a readonly Node
        // field, the inner visit returns true and Node's other fields decide; without this the
        // recursion would not end.
        if (type.IsPrimitive || type.IsEnum || within.Contains(type)) return true;
        if (type.IsArray || type.IsInterface && !IsListed(type)) return false;
        within = within.Add(type);
        if (type.IsSubclassOf(typeof(Delegate))) return true;
        if (IsListed(type)) return type.GetGenericArguments().All(part => IsImmutable(part, within));
        var fields = type.GetFields(OwnFields | BindingFlags.Instance);
        // Fields of a struct need no readonly, because they change only through the variable that
        // holds the struct, and that variable is checked itself.
        return fields.All(field => (field.IsInitOnly || type.IsValueType) && IsImmutable(field.FieldType, within))
            && (type.BaseType is null || IsImmutable(type.BaseType, within));
    }

    /// <summary>
    /// Compares the generic definition, so FrozenSet&lt;int&gt; matches the entry for
    /// FrozenSet&lt;&gt;, and climbs to the base types, so a subclass of a listed type matches too.
    /// </summary>
    static bool IsListed(Type type) =>
        ImmutableTypes.Contains((type.IsGenericType ? type.GetGenericTypeDefinition() : type).FullName!)
        || (type.BaseType is { } parent && IsListed(parent));
}
