namespace Vorn.Script;

/// <summary>
/// A function of the scripts. There is one object for each, so that callbacks made of the same function are equal and can be
/// taken back.
/// </summary>
public sealed class ScriptFunction : ScriptValue
{
    internal ScriptFunction(ScriptRuntime runtime, int reference) : base(runtime, reference) { }

    /// <exception cref="ScriptError">It failed.</exception>
    public void Call(params ReadOnlySpan<object?> arguments)
    {
        var stack = Runtime.Begin(Reference);
        foreach (var argument in arguments) stack.Push(argument);
        ScriptRuntime.Call(stack, arguments.Length);
    }

    // For the binding, and others who call often: Begin, push the arguments, Run, and take the result if there is one.

    /// <returns>False when the runtime has ended, or is too deep in calls.</returns>
    public bool Begin(out ScriptStack stack)
    {
        var state = Runtime.Running;
        stack = new ScriptStack(state);
        if (state == 0) return false;
        if (Lua.Begin(state, Reference) != 0) return true;
        Runtime.Report("Game and scripts call each other too deeply.");
        return false;
    }

    /// <summary>An error is reported and ends only this call.</summary>
    public bool Run(in ScriptStack stack, int arguments, int results)
    {
        if (Lua.Call(stack.State, arguments, results) == 0) return true;
        Runtime.Report(ScriptRuntime.TakeError(stack).Message);
        return false;
    }

    /// <summary>Takes the result from the stack. One of the wrong type is reported and counts as none.</summary>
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

    // The two parts of Result, for the binding, which comes often enough to spare itself a delegate.

    public void Refuse(ScriptError error) => Runtime.Report($"A script function returned the wrong thing. {error.Message}");

    public static void DropResult(in ScriptStack stack) => Lua.Pop(stack.State, 2);
}
