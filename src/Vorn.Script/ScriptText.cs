namespace Vorn.Script;

/// <summary>A string stored in the Lua registry, such as a frequently used member name.</summary>
public sealed class ScriptText : ScriptValue
{
    internal ScriptText(ScriptRuntime runtime, int reference) : base(runtime, reference) { }
}
