namespace Vorn.Engine.Platform;

/// <summary>The program can't start. The message tells the player why.</summary>
public sealed class StartFailure(string message) : Exception(message);
