namespace Vorn.Protocol;

/// <summary>Thrown for any input that is malformed or exceeds a limit of <see cref="MessageCodec"/>.</summary>
public sealed class BrokenMessageException(string message) : Exception(message);
