namespace Vorn.Script;

/// <summary>A Lua table. Access is raw: metamethods are not invoked.</summary>
public sealed class ScriptTable : ScriptValue
{
    internal ScriptTable(ScriptRuntime runtime, nint state, int index) : base(runtime, Keep(state, index)) { }

    /// <summary>All numbers are returned as double.</summary>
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

    /// <summary>Returns null if the table has no function with this name.</summary>
    public ScriptFunction? FindFunction(string name)
    {
        var stack = Find(name);
        var found = Lua.TypeOf(stack.State, -1) == LuaType.Function ? stack.Function(-1) : null;
        Lua.Pop(stack.State, 2);
        return found;
    }

    /// <summary>Calls a function of the table without passing self. Does nothing if the function is missing.</summary>
    /// <exception cref="ScriptError">The function raised an error.</exception>
    public void Call(string name, params ReadOnlySpan<object?> arguments) => FindFunction(name)?.Call(arguments);

    static int Keep(nint state, int index)
    {
        Lua.PushCopy(state, index);
        return Lua.Ref(state, Lua.Registry);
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
