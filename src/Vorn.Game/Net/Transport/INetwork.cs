namespace Vorn.Net;

/// <summary>The transport used by connections: real sockets in the game, a simulated network in tests.</summary>
interface INetwork
{
    /// <summary>Runs work off the main thread.</summary>
    void Run(Action work);

    /// <summary>Blocks until connected, or throws. Returns null if the host name resolves to no address.</summary>
    ILink? Connect(string host, int port, bool isIp);
}

/// <summary>
/// A two-way byte stream to a server. At most one receive and one send may be pending; disposing ends both, and they may
/// then throw. Any later use throws, even a second Dispose. Continuations run on whichever thread completes the operation.
/// </summary>
interface ILink : IDisposable
{
    /// <returns>The number of bytes received; 0 at the end of the stream.</returns>
    ValueTask<int> Receive(byte[] buffer);

    /// <summary>Completes once the whole packet has been sent.</summary>
    ValueTask Send(byte[] packet);
}
