namespace Vorn.Core;

/// <summary>Stand-in: a pooled skeleton with its skin.</summary>
public sealed class ActorRes;
