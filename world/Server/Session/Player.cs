using Vorn.Protocol;

namespace Vorn.Server;

/// <summary>A role that is currently in the game. World thread only.</summary>
/// <param name="uid">The actor id by which clients refer to the role while it is in the game.</param>
sealed class Player(Session session, Role role, uint uid, DateTimeOffset entered)
{
    public uint Uid => uid;

    public DateTimeOffset Entered => entered;

    /// <summary>The connection on which the role entered. Not replaced when the session is resumed on another.</summary>
    public Connection? EntryConnection { get; } = session.Connection;

    public Session Session => session;

    /// <summary>The stored record; change it through <see cref="Roles.Update"/>.</summary>
    public Role Role { get; set; } = role;

    /// <summary>The client's language when it entered.</summary>
    public Language Language { get; init; }

    /// <summary>By outdoor map, the line that the player has chosen there. Other maps are entered on the first line.</summary>
    public Dictionary<MapData, int> ChosenLines { get; } = [];

    /// <summary>Null until the player has been sent to a map.</summary>
    public Visit? Visit { get; set; }

    /// <summary>The duels lost since the last victory or since entering the game.</summary>
    public int DuelsLost { get; set; }

    public Outbox Outbox { get; } = new(session.Send);

    public void Send(Message message) => Outbox.Send(message);
}
