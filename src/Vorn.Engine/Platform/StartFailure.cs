namespace Vorn.Engine.Platform;

/// <summary>Thrown when the app can't start. The message is meant for the player.</summary>
public sealed class StartFailure(string message) : Exception(message);
