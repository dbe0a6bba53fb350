using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>A role in the game. Belongs to the world thread.</summary>
sealed class Player(Session session, Role role)
{
    public Session Session => session;

    public Role Role => role;

    public void Send(Message message) => session.Send(message);
}
