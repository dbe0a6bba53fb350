namespace Vorn.Script;

/// <summary>A Lua error. The message includes the file, line and traceback.</summary>
public sealed class ScriptError(string message) : Exception(message);
