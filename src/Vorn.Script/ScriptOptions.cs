namespace Vorn.Script;

/// <summary>Host callbacks and resource limits of a script runtime.</summary>
public sealed record ScriptOptions
{
    /// <summary>Returns a script's source by name, or null if it does not exist.</summary>
    public Func<string, byte[]?> Read { get; init; } = static _ => null;

    /// <summary>Receives the output of print.</summary>
    public Action<string> Print { get; init; } = static _ => { };

    /// <summary>Receives errors from script callbacks, which abort only the failing callback.</summary>
    public Action<string> Report { get; init; } = static _ => { };

    /// <summary>Limit of the Lua heap, in bytes.</summary>
    public long MaxMemory { get; init; } = 512L << 20;

    /// <summary>CPU time after which a call into Lua is aborted.</summary>
    public TimeSpan CallTimeout { get; init; } = TimeSpan.FromSeconds(1);
}
