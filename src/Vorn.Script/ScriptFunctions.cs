using System.Collections.Concurrent;

namespace Vorn.Script;

/// <summary>Knows each function of the scripts that the game holds by one object, and lets go of those that it dropped.</summary>
sealed class ScriptFunctions
{
    readonly ScriptRuntime runtime;
    readonly Dictionary<int, WeakReference<ScriptFunction>> held = [];
    readonly ConcurrentQueue<int> dropped = [];

    /// <summary>A table in Lua that leads from a function to its place among what Lua keeps.</summary>
    readonly int places;

    public ScriptFunctions(ScriptRuntime runtime)
    {
        this.runtime = runtime;
        Lua.CreateTable(runtime.Running, 0, 0);
        places = Lua.Keep(runtime.Running, Lua.Registry);
    }

    public ScriptFunction At(nint state, int place)
    {
        if (!dropped.IsEmpty) ReleaseDropped();
        if (place < 0) place += Lua.Top(state) + 1;
        Lua.Get(state, Lua.Registry, places);
        Lua.PushCopy(state, place);
        var stack = new ScriptStack(state);
        if (Lua.Get(state, -2) == LuaType.Number)
        {
            var reference = (int)stack.Integer(-1);
            Lua.Pop(state, 2);
            if (held[reference].TryGetTarget(out var known)) return known;
            var again = new ScriptFunction(runtime, reference);
            held[reference].SetTarget(again);
            return again;
        }
        Lua.Pop(state);
        Lua.PushCopy(state, place);
        var made = new ScriptFunction(runtime, Lua.Keep(state, Lua.Registry));
        held[made.Reference] = new WeakReference<ScriptFunction>(made);
        Lua.PushCopy(state, place);
        stack.Push((long)made.Reference);
        Lua.Set(state, -3);
        Lua.Pop(state);
        return made;
    }

    /// <summary>From the finalizers' thread.</summary>
    public void Drop(int reference) => dropped.Enqueue(reference);

    public void ReleaseDropped()
    {
        var state = runtime.Running;
        while (state != 0 && dropped.TryDequeue(out var reference))
        {
            if (held.TryGetValue(reference, out var function))
            {
                // It may have been asked for again in the meantime.
                if (function.TryGetTarget(out _)) continue;
                held.Remove(reference);
                Lua.Get(state, Lua.Registry, places);
                Lua.Get(state, Lua.Registry, reference);
                Lua.PushNil(state);
                Lua.Set(state, -3);
                Lua.Pop(state);
            }
            Lua.Release(state, Lua.Registry, reference);
        }
    }
}
