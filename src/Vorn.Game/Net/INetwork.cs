namespace Vorn.Net;

/// <summary>All that a connection asks of the outside: real sockets in the game, a simulation of them in tests.</summary>
interface INetwork
{
    /// <summary>Runs work beside the main thread.</summary>
    void Run(Action work);

    /// <summary>Blocks until the link stands, or throws. None when the name has no address.</summary>
    ILink? Connect(string host, int port, bool isIp);
}

/// <summary>
/// A stream of bytes to a server and back. One receive and one send may be under way; disposing of it ends both, and
/// they may then throw. They go on wherever the network has them end.
/// </summary>
interface ILink : IDisposable
{
    /// <returns>How many bytes came; 0 when there will be no more.</returns>
    ValueTask<int> Receive(byte[] buffer);

    /// <summary>Sends it all.</summary>
    ValueTask Send(byte[] packet);
}
