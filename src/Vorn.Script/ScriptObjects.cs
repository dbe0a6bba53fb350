using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vorn.Script;

/// <summary>
/// The C# objects referenced from Lua. Lua holds a userdata containing a slot index. The same object always maps to the same
/// userdata, so scripts can compare objects with ==.
/// </summary>
sealed unsafe class ScriptObjects
{
    readonly List<object?> instances = [null];
    readonly Stack<int> free = [];
    readonly Dictionary<object, int> slots = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<Type, int> metatables = [];

    /// <summary>Registry reference of a weak-valued Lua table that maps slots to their userdata.</summary>
    readonly int userdataCache;

    public ScriptObjects(nint state)
    {
        var stack = new ScriptStack(state);
        Lua.CreateTable(state, 0, 0);
        Lua.CreateTable(state, 0, 1);
        stack.Push("__mode");
        stack.Push("v");
        Lua.Set(state, -3);
        Lua.SetMetatable(state, -2);
        userdataCache = Lua.Ref(state, Lua.Registry);
    }

    /// <summary>Number of objects currently referenced from Lua.</summary>
    public int Count => slots.Count;

    public object? this[int slot] => instances[slot];

    public void Push(nint state, object instance)
    {
        Lua.Get(state, Lua.Registry, userdataCache);
        if (!slots.TryGetValue(instance, out var slot) || Lua.Get(state, -1, slot) != LuaType.Userdata)
        {
            // The old userdata may have been collected even though its __gc has not run yet.
            Lua.SetTop(state, slot == 0 ? -1 : -2);
            PushNewUserdata(state, instance);
        }
        Lua.Rotate(state, -2, -1);
        Lua.Pop(state);
    }

    /// <summary>Sets the metatable for instances of the type and of derived types that have none of their own.</summary>
    public void SetMetatable(Type type, int reference) => metatables[type] = reference;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    public static int Drop(nint state)
    {
        var slot = (int*)Lua.ToUserdata(state, 1);
        if (slot != null && ScriptRuntime.Of(state).Objects is { } objects) objects.Free(*slot);
        return 0;
    }

    void PushNewUserdata(nint state, object instance)
    {
        if (!free.TryPop(out var slot))
        {
            slot = instances.Count;
            instances.Add(null);
        }
        instances[slot] = instance;
        slots[instance] = slot;
        *(int*)Lua.CreateUserdata(state, sizeof(int), 0) = slot;
        Lua.Get(state, Lua.Registry, MetatableOf(state, instance.GetType()));
        Lua.SetMetatable(state, -2);
        Lua.PushCopy(state, -1);
        Lua.Set(state, -3, slot);
    }

    void Free(int slot)
    {
        if (instances[slot] is not { } instance) return;
        if (slots.GetValueOrDefault(instance) == slot) slots.Remove(instance);
        instances[slot] = null;
        free.Push(slot);
    }

    int MetatableOf(nint state, Type type)
    {
        if (metatables.TryGetValue(type, out var reference)) return reference;
        for (var baseType = type.BaseType; baseType != null; baseType = baseType.BaseType)
        {
            if (metatables.TryGetValue(baseType, out reference)) return metatables[type] = reference;
        }
        // An unbound type has no members; scripts can only pass it around.
        return metatables[type] = ScriptClass.MakeMetatable(new ScriptStack(state), type.Name, [], []);
    }
}
