namespace Vorn.Script;

/// <summary>A handle to a Lua value, which keeps the value alive until the handle is finalized.</summary>
public abstract class ScriptValue
{
    private protected ScriptValue(ScriptRuntime runtime, int reference)
    {
        Runtime = runtime;
        Reference = reference;
    }

    ~ScriptValue() => Runtime.Functions.Drop(Reference);

    internal ScriptRuntime Runtime { get; }

    /// <summary>The value's key in the Lua registry.</summary>
    internal int Reference { get; }

    internal void PushTo(nint state) => Lua.Get(state, Lua.Registry, Reference);
}
