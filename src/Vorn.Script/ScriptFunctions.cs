using System.Collections.Concurrent;

namespace Vorn.Script;

/// <summary>Keeps one wrapper per Lua function, and frees the registry references of finalized script values.</summary>
sealed class ScriptFunctions
{
    readonly ScriptRuntime runtime;
    readonly Dictionary<int, WeakReference<ScriptFunction>> wrappers = [];
    readonly ConcurrentQueue<int> dropped = [];

    /// <summary>Registry reference of a Lua table that maps each function to its own registry reference.</summary>
    readonly int referenceTable;

    public ScriptFunctions(ScriptRuntime runtime)
    {
        this.runtime = runtime;
        Lua.CreateTable(runtime.Running, 0, 0);
        referenceTable = Lua.Ref(runtime.Running, Lua.Registry);
    }

    public ScriptFunction At(nint state, int index)
    {
        if (!dropped.IsEmpty) ReleaseDropped();
        if (index < 0) index += Lua.Top(state) + 1;
        Lua.Get(state, Lua.Registry, referenceTable);
        Lua.PushCopy(state, index);
        var stack = new ScriptStack(state);
        if (Lua.Get(state, -2) == LuaType.Number)
        {
            var reference = (int)stack.Integer(-1);
            Lua.Pop(state, 2);
            if (wrappers[reference].TryGetTarget(out var known)) return known;
            var recreated = new ScriptFunction(runtime, reference);
            wrappers[reference].SetTarget(recreated);
            return recreated;
        }
        Lua.Pop(state);
        Lua.PushCopy(state, index);
        var created = new ScriptFunction(runtime, Lua.Ref(state, Lua.Registry));
        wrappers[created.Reference] = new WeakReference<ScriptFunction>(created);
        Lua.PushCopy(state, index);
        stack.Push((long)created.Reference);
        Lua.Set(state, -3);
        Lua.Pop(state);
        return created;
    }

    /// <summary>Called on the finalizer thread.</summary>
    public void Drop(int reference) => dropped.Enqueue(reference);

    public void ReleaseDropped()
    {
        var state = runtime.Running;
        while (state != 0 && dropped.TryDequeue(out var reference))
        {
            if (wrappers.TryGetValue(reference, out var function))
            {
                // A new wrapper may have been created since the old one was finalized.
                if (function.TryGetTarget(out _)) continue;
                wrappers.Remove(reference);
                Lua.Get(state, Lua.Registry, referenceTable);
                Lua.Get(state, Lua.Registry, reference);
                Lua.PushNil(state);
                Lua.Set(state, -3);
                Lua.Pop(state);
            }
            Lua.Unref(state, Lua.Registry, reference);
        }
    }
}
