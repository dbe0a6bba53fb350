using System.Net.NetworkInformation;

namespace Vorn.Net;

/// <summary>Pings several servers to find the one with the lowest latency.</summary>
public sealed class PingMethod
{
    /// <summary>Milliseconds after which the owner calls <see cref="TimeoutHandler"/>.</summary>
    public const int timeout = 5000;

    readonly Func<string, Task<long>> echo;
    readonly List<PingInfo> pingList = [];
    bool timeoutSign;

    public PingMethod() : this(Echo) { }

    /// <param name="echo">Returns an address's round-trip time in milliseconds; throws if there is no reply.</param>
    internal PingMethod(Func<string, Task<long>> echo) => this.echo = echo;

    public void AddPing(string ip, int port) => pingList.Add(new PingInfo(ip, port));

    public void Start()
    {
        foreach (var info in pingList) info.ping = echo(info.ip);
    }

    /// <summary>If any server fails to reply, this stays false until the timeout.</summary>
    public bool CheckIsAllDone() => timeoutSign || pingList.TrueForAll(static info => info.GetPingTime() != int.MaxValue);

    /// <summary>The fastest server (the first on a tie); null if no server replied or the timeout has expired.</summary>
    public PingInfo? GetFastestPingInfo()
    {
        var fastest = timeoutSign ? null : pingList.MinBy(static info => info.GetPingTime());
        return fastest?.GetPingTime() == int.MaxValue ? null : fastest;
    }

    public void TimeoutHandler(int _)
    {
        timeoutSign = true;
        foreach (var info in pingList) info.ping = null;
    }

    public void Clear() => pingList.Clear();

    static async Task<long> Echo(string address)
    {
        using var ping = new Ping();
        var reply = await ping.SendPingAsync(address, timeout).ConfigureAwait(false);
        return reply.Status == IPStatus.Success ? reply.RoundtripTime : throw new PingException($"{reply.Status}");
    }
}

public sealed class PingInfo(string ip, int port)
{
    public string ip { get; } = ip;

    public int port { get; } = port;

    internal Task<long>? ping { get; set; }

    /// <summary>Round-trip time in milliseconds; int.MaxValue without a reply.</summary>
    public int GetPingTime() => ping is { IsCompletedSuccessfully: true } ? (int)ping.Result : int.MaxValue;
}
