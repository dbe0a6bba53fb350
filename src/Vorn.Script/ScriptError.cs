namespace Vorn.Script;

/// <summary>A script failed. The message names file and line, and how it came there.</summary>
public sealed class ScriptError(string message) : Exception(message);
