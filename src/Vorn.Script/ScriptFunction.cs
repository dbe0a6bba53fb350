namespace Vorn.Script;

/// <summary>
/// A Lua function. Each has exactly one wrapper, so delegates made from the same function are equal and can be
/// unsubscribed.
/// </summary>
public sealed class ScriptFunction : ScriptValue
{
    internal ScriptFunction(ScriptRuntime runtime, int reference) : base(runtime, reference) { }

    /// <exception cref="ScriptError">The function raised an error.</exception>
    public void Call(params ReadOnlySpan<object?> arguments)
    {
        var stack = Runtime.Begin(Reference);
        foreach (var argument in arguments) stack.Push(argument);
        ScriptRuntime.Call(stack, arguments.Length);
    }

    // Fast path for the binding and other frequent callers: Begin, push the arguments, Run, then read the result if any.

    /// <returns>False if the runtime is disposed or the Lua stack is full.</returns>
    public bool Begin(out ScriptStack stack)
    {
        var state = Runtime.Running;
        stack = new ScriptStack(state);
        if (state == 0) return false;
        if (Lua.Begin(state, Reference) != 0) return true;
        Runtime.Report("Calls between C# and Lua are nested too deeply.");
        return false;
    }

    /// <summary>Runs the call. On a Lua error, reports it and returns false instead of throwing.</summary>
    public bool Run(in ScriptStack stack, int arguments, int results)
    {
        if (Lua.Call(stack.State, arguments, results) == 0) return true;
        Runtime.Report(ScriptRuntime.TakeError(stack).Message);
        return false;
    }

    /// <summary>Pops the result. A result of the wrong type is reported, and the default value is returned.</summary>
    public T? Result<T>(in ScriptStack stack, Func<ScriptStack, int, T> read)
    {
        try
        {
            return read(stack, -1);
        }
        catch (ScriptError e)
        {
            Refuse(e);
            return default;
        }
        finally
        {
            DropResult(stack);
        }
    }

    // The two halves of Result, which the binding calls directly to avoid the delegate.

    public void Refuse(ScriptError error) => Runtime.Report($"A script function returned the wrong type. {error.Message}");

    public static void DropResult(in ScriptStack stack) => Lua.Pop(stack.State, 2);
}
