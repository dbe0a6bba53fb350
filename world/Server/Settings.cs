using System.Globalization;

namespace Vorn.Server;

/// <summary>Server configuration. The first six properties are command-line options; only tests change the rest.</summary>
sealed record Settings
{
    public const string Usage = """
        vorn-server --data FOLDER [--port N] [--web-port N] [--world FILE] [--content FOLDER] [--tutorial off]
            --data      keeps accounts, roles and the key that signs web requests
            --port      game connections; 0, which is the default, takes a free one
            --web-port  web back end; the same
            --world     the world.zip that "packer publish" has made; without it players sign in, but reach no map
            --content   the versions that "packer publish" has made for clients; without it there are none
            --tutorial  "off" lets every role start without the tutorial and with all functions
        """;

    public required string Folder { get; init; }
    public int Port { get; init; }
    public int WebPort { get; init; }
    public string? World { get; init; }
    public string? Content { get; init; }
    public bool Tutorial { get; init; } = true;

    /// <summary>The number of bots on each outdoor map.</summary>
    public int Bots { get; init; } = 3;

    /// <summary>False holds monsters and bots still.</summary>
    public bool CreaturesWander { get; init; } = true;

    public int MaxConnections { get; init; } = 1000;
    public int MaxWebConnections { get; init; } = 256;
    public int PacketsPerSecond { get; init; } = 100;
    public int PacketBurst { get; init; } = 400;

    /// <summary>The send queue limit in bytes. A client that is over it when another message is sent is dropped.</summary>
    public int MaxQueuedBytes { get; init; } = 1024 * 1024;

    /// <summary>
    /// How long a client may send nothing before it is dropped. Clients send a heartbeat every 3 s, except while minimized;
    /// after 30 s minimized they reconnect by themselves.
    /// </summary>
    public TimeSpan IdleTimeout { get; init; } = TimeSpan.FromSeconds(45);

    /// <summary>How long a closing connection stays open so that its last messages can arrive.</summary>
    public TimeSpan Linger { get; init; } = TimeSpan.FromSeconds(1);

    /// <summary>How long a session waits for its client to reconnect.</summary>
    public TimeSpan ReconnectTimeout { get; init; } = TimeSpan.FromMinutes(5);

    public TimeSpan TokenLifetime { get; init; } = TimeSpan.FromMinutes(5);

    /// <summary>The disk quota for support questions and error reports, in bytes.</summary>
    public long ReportQuota { get; init; } = 200 << 20;

    /// <summary>The PBKDF2-SHA256 iteration count for new password hashes.</summary>
    public int PasswordRounds { get; init; } = 600_000;

    /// <returns>Null if the arguments are invalid.</returns>
    public static Settings? Read(string[] args)
    {
        var settings = new Settings { Folder = "" };
        if (args.Length % 2 != 0) return null;
        foreach (var pair in args.Chunk(2))
        {
            var number = int.TryParse(pair[1], NumberStyles.None, CultureInfo.InvariantCulture, out var value) ? value : -1;
            settings = pair[0] switch
            {
                "--data" => settings with { Folder = pair[1] },
                "--content" when Directory.Exists(pair[1]) => settings with { Content = Path.GetFullPath(pair[1]) },
                "--port" when number is >= 0 and <= ushort.MaxValue => settings with { Port = number },
                "--web-port" when number is >= 0 and <= ushort.MaxValue => settings with { WebPort = number },
                "--world" => settings with { World = pair[1] },
                "--tutorial" when pair[1] is "on" or "off" => settings with { Tutorial = pair[1] == "on" },
                _ => null,
            };
            if (settings is null) return null;
        }
        return settings.Folder == "" ? null : settings;
    }
}
