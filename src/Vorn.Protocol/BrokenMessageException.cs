namespace Vorn.Protocol;

/// <summary>The one answer to bytes that are no message, or that go past a limit of <see cref="MessageCodec"/>.</summary>
public sealed class BrokenMessageException(string message) : Exception(message);
