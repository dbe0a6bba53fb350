namespace Vorn.Script;

/// <summary>A text that Lua keeps, such as the name of a member.</summary>
public sealed class ScriptText : ScriptValue
{
    internal ScriptText(ScriptRuntime runtime, int reference) : base(runtime, reference) { }
}
