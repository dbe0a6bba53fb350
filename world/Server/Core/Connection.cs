using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>The game's side of a link to one client, whatever carries the bytes.</summary>
abstract class Connection
{
    /// <summary>Null until the client has signed in. World thread only.</summary>
    public Session? Session { get; set; }

    public void Send(Message message) => Send(Packets.Pack(message));

    /// <summary>Never blocks.</summary>
    public abstract void Send(byte[] packets);

    /// <summary>Closes gracefully: what has been sent still arrives.</summary>
    public abstract void Close();
}
