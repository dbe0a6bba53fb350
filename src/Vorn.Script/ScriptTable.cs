namespace Vorn.Script;

/// <summary>A table of the scripts. Metamethods are not asked.</summary>
public sealed class ScriptTable : ScriptValue
{
    internal ScriptTable(ScriptRuntime runtime, nint state, int place) : base(runtime, Keep(state, place)) { }

    /// <summary>How many elements it has from 1 on.</summary>
    public int Count
    {
        get
        {
            var stack = Runtime.Enter();
            PushTo(stack.State);
            var count = (int)Lua.Length(stack.State, -1);
            Lua.Pop(stack.State);
            return count;
        }
    }

    /// <summary>All numbers are doubles.</summary>
    public object? this[object key]
    {
        get
        {
            var stack = Find(key);
            var value = stack.Any(-1);
            Lua.Pop(stack.State, 2);
            return value;
        }
    }

    /// <summary>None when it has no function of this name.</summary>
    public ScriptFunction? FindFunction(string name)
    {
        var stack = Find(name);
        var found = Lua.TypeOf(stack.State, -1) == LuaType.Function ? stack.Function(-1) : null;
        Lua.Pop(stack.State, 2);
        return found;
    }

    /// <summary>Calls one of its functions, without the table as argument. None of the name: nothing happens.</summary>
    /// <exception cref="ScriptError">It failed.</exception>
    public void Call(string name, params ReadOnlySpan<object?> arguments) => FindFunction(name)?.Call(arguments);

    static int Keep(nint state, int place)
    {
        Lua.PushCopy(state, place);
        return Lua.Keep(state, Lua.Registry);
    }

    /// <summary>Leaves the table and the value on the stack.</summary>
    ScriptStack Find(object key)
    {
        var stack = Runtime.Enter();
        PushTo(stack.State);
        stack.Push(key);
        Lua.Get(stack.State, -2);
        return stack;
    }
}
