namespace Vorn.Script;

/// <summary>What a runtime stands on, and how far scripts may go.</summary>
public sealed record ScriptOptions
{
    /// <summary>The text of a script by its name; null when there is none.</summary>
    public Func<string, byte[]?> Read { get; init; } = static _ => null;

    /// <summary>Gets what scripts print.</summary>
    public Action<string> Print { get; init; } = static _ => { };

    /// <summary>Gets the errors of callbacks, which end nothing but themselves.</summary>
    public Action<string> Report { get; init; } = static _ => { };

    /// <summary>Bytes that scripts may fill.</summary>
    public long MostMemory { get; init; } = 512L << 20;

    /// <summary>After this time of work a call into the scripts is ended.</summary>
    public TimeSpan LongestCall { get; init; } = TimeSpan.FromSeconds(1);
}
