using System.Collections;
using System.Collections.Frozen;
using System.Collections.Immutable;
using System.Reflection;
using System.Runtime.CompilerServices;
using Vorn.Core;

namespace Vorn.Game.Tests;

public class SharedTests
{
    const BindingFlags Static =
        BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>What a static field holds outlives a return to the login, and tests beside each other would share it.</summary>
    [Fact]
    public void No_static_field_can_change_outside_of_it()
    {
        var changing = typeof(Shared).Assembly.GetTypes()
            .Where(type => type != typeof(Shared) && !type.IsDefined(typeof(CompilerGeneratedAttribute), inherit: false))
            .SelectMany(type => type.GetFields(Static))
            .Where(field => !field.IsLiteral && (!field.IsInitOnly || IsOpenCollection(field.FieldType)));
        Assert.Empty(changing.Select(field => $"{field.DeclaringType}.{field.Name}"));
    }

    static bool IsOpenCollection(Type type) =>
        type != typeof(string) && type.IsAssignableTo(typeof(IEnumerable)) && !type.IsArray
        && type.Namespace != typeof(ImmutableArray).Namespace && type.Namespace != typeof(FrozenSet).Namespace;

    sealed class Inner;

    sealed class Outer
    {
        public Inner Inner { get; } = Shared.Of<Inner>();
    }

    [Fact]
    public void Each_thread_has_one_object_of_a_kind_until_it_is_forgotten()
    {
        var outer = Shared.Of<Outer>();
        Assert.Same(outer, Shared.Of<Outer>());
        Assert.Same(outer.Inner, Shared.Of<Inner>());
        Inner? other = null;
        var thread = new Thread(() => other = Shared.Of<Inner>());
        thread.Start();
        thread.Join();
        Assert.NotSame(outer.Inner, other);
        Shared.Forget<Outer>();
        Assert.NotSame(outer, Shared.Of<Outer>());
        Assert.Same(outer.Inner, Shared.Of<Inner>());
        Shared.Forget();
        Assert.NotSame(outer.Inner, Shared.Of<Inner>());
    }
}
