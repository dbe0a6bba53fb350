using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>A role in the game. Belongs to the world thread.</summary>
/// <param name="uid">What clients call the role while it is in the game.</param>
sealed class Player(Session session, Role role, uint uid, DateTimeOffset entered)
{
    public uint Uid => uid;

    public DateTimeOffset Entered => entered;

    public Session Session => session;

    public Role Role => role;

    public void Send(Message message) => session.Send(message);
}
