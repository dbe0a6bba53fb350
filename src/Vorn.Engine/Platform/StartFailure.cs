namespace Vorn.Engine.Platform;

/// <summary>The program can't start on this machine. The message tells a player why, and what helps.</summary>
public sealed class StartFailure(string message) : Exception(message);
