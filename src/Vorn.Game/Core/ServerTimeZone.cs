namespace Vorn.Core;

/// <summary>The server's time zone. Set by the scripts and kept across a return to the login.</summary>
sealed class ServerTimeZone
{
    public static ServerTimeZone Current => Shared.Of<ServerTimeZone>();

    /// <summary>Seconds east of UTC.</summary>
    public long Offset { get; set; }
}
