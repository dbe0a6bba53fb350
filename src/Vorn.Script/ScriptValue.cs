namespace Vorn.Script;

/// <summary>Something of the scripts that the game holds. It lives as long as one of the two needs it.</summary>
public abstract class ScriptValue
{
    private protected ScriptValue(ScriptRuntime runtime, int reference) => (Runtime, Reference) = (runtime, reference);

    ~ScriptValue() => Runtime.Functions.Drop(Reference);

    internal ScriptRuntime Runtime { get; }

    /// <summary>Its place among what Lua keeps.</summary>
    internal int Reference { get; }

    internal void PushTo(nint state) => Lua.Get(state, Lua.Registry, Reference);
}
