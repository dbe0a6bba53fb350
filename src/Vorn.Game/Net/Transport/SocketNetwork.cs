/*
 * Opens TCP connections with blocking calls and wraps each connected socket in a link, which from
 * then on owns it.
 */
using System.Net.Sockets;

namespace Vorn.Net;

sealed class SocketNetwork : INetwork
{
    public void Run(Action work) => Task.Run(work);

    public ILink? Connect(string host, int port, bool isIp)
    {
        var (socket, address) = isIp ? SocketCreator.CreateSocketByIPAddr(host) : SocketCreator.CreateSocket(host);
        if (socket == null) return null;
        try
        {
            socket.Connect(address!, port);
            return new SocketLink(socket);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    sealed class SocketLink(Socket socket) : ILink
    {
        public ValueTask<int> Receive(byte[] buffer) => socket.ReceiveAsync(buffer.AsMemory());

        public async ValueTask Send(byte[] packet)
        {
            // One call may send only part of the packet: if 10 of 30 bytes go out, the next starts
            // at offset 10.
            for (var sent = 0; sent < packet.Length;)
            {
                sent += await socket.SendAsync(packet.AsMemory(sent)).ConfigureAwait(false);
            }
        }

        public void Dispose()
        {
            // Shutdown can throw, for instance when the connection is gone; the using disposes the
            // socket even then.
            using (socket) socket.Shutdown(SocketShutdown.Both);
        }
    }
}
