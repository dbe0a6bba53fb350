using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Script;

/// <summary>
/// The objects of the game that scripts hold. A script has a number in place of the object, and always the same value for the
/// same object, so that it can compare them.
/// </summary>
sealed unsafe class ScriptObjects
{
    readonly List<object?> things = [null];
    readonly Stack<int> free = [];
    readonly Dictionary<object, int> places = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<Type, int> metatables = [];

    /// <summary>A table in Lua of what stands for each place, which doesn't keep it alive.</summary>
    readonly int known;

    public ScriptObjects(nint state)
    {
        var stack = new ScriptStack(state);
        Lua.CreateTable(state, 0, 0);
        Lua.CreateTable(state, 0, 1);
        stack.Push("__mode");
        stack.Push("v");
        Lua.Set(state, -3);
        Lua.SetMetatable(state, -2);
        known = Lua.Keep(state, Lua.Registry);
    }

    /// <summary>Objects that scripts hold at the moment.</summary>
    public int Count => places.Count;

    public object? this[int place] => things[place];

    public void Push(nint state, object thing)
    {
        Lua.Get(state, Lua.Registry, known);
        if (!places.TryGetValue(thing, out var place) || Lua.Get(state, -1, place) != LuaType.Userdata)
        {
            // What stood for it may be gone already, though the collector hasn't told yet.
            Lua.SetTop(state, place == 0 ? -1 : -2);
            Make(state, thing);
        }
        Lua.Rotate(state, -2, -1);
        Lua.Pop(state);
    }

    /// <summary>Objects of the type, and of all that derive from it, get the members of the class.</summary>
    public void SetMetatable(Type type, int reference) => metatables[type] = reference;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Drop(nint state)
    {
        var place = (int*)Lua.ToUserdata(state, 1);
        if (place != null && ScriptRuntime.Of(state).Objects is { } objects) objects.Free(*place);
        return 0;
    }

    void Make(nint state, object thing)
    {
        if (!free.TryPop(out var place))
        {
            place = things.Count;
            things.Add(null);
        }
        (things[place], places[thing]) = (thing, place);
        *(int*)Lua.CreateUserdata(state, sizeof(int), 0) = place;
        Lua.Get(state, Lua.Registry, MetatableOf(state, thing.GetType()));
        Lua.SetMetatable(state, -2);
        Lua.PushCopy(state, -1);
        Lua.Set(state, -3, place);
    }

    void Free(int place)
    {
        if (things[place] is not { } thing) return;
        if (places.GetValueOrDefault(thing) == place) places.Remove(thing);
        things[place] = null;
        free.Push(place);
    }

    int MetatableOf(nint state, Type type)
    {
        if (metatables.TryGetValue(type, out var reference)) return reference;
        for (var above = type.BaseType; above != null; above = above.BaseType)
        {
            if (metatables.TryGetValue(above, out reference)) return metatables[type] = reference;
        }
        // Scripts can only hand it on.
        return metatables[type] = ScriptClass.MakeMetatable(new ScriptStack(state), type.Name, [], []);
    }
}
