using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;

namespace Vorn.World.Tests;

/// <summary>
/// Defines "not stuck": from any state, at most <see cref="MaxTaps"/> taps on obvious buttons and some waiting lead to a player
/// who walks, both on the client and on the server, with the main screen in front.
/// </summary>
sealed class WayBack(WorldStage stage, GameClient client, string account)
{
    /// <summary>The longest way: a message box, the login, a new role, and the pages of a dialogue.</summary>
    const int MaxTaps = 12;

    /// <summary>Ids of the buttons that lead out of a page, in order of preference.</summary>
    static readonly string[] exits =
    [
        "mid_ok_btn", "cancel_btn", "close", "later", "skip", "here", "stay", "give_up", "enter", "create", "sign_in",
    ];

    static readonly Key[] directions = [Key.W, Key.A, Key.S, Key.D];

    readonly List<string> taps = [];

    /// <summary>The server's side of the client's role. Roles that the client has left may linger there for a while.</summary>
    public Player? Player => stage.Server.Core.Sessions.Players.MaxBy(static player => player.Entered);

    public int MostTaps { get; private set; }

    static bool IsMainScreenInFront => TouchAreas.Reachable().Exists(static area => area.PanelCid == "player_card");

    /// <summary>Describes the state in which <see cref="Find"/> gave up.</summary>
    public string DeadEnd =>
        $"on map {LevelManager.Instance.CurrentDupID} (running: {LevelManager.Instance.IsRunning}) "
        + $"at {ActorManager.Instance.Player?.Pos} in {ActorManager.Instance.Player?.ActStateControl?.currentState}, "
        + $"on the server at {Player?.Visit?.Character.Position}; tapped [{string.Join(' ', taps)}]; "
        + $"showing [{string.Join(' ', TouchAreas.Reachable().Select(TouchAreas.Name))}]";

    /// <param name="seconds">Of game time. The default outlasts a duel and the timeout of a reconnect.</param>
    /// <returns>False if the client is stuck.</returns>
    public bool Find(double seconds = 90)
    {
        taps.Clear();
        for (var (end, attempt) = (stage.Time + seconds, 0); stage.Time < end && taps.Count <= MaxTaps; attempt++)
        {
            if (TapExit()) stage.Wait(1.5);
            else if (Walks(directions[attempt % directions.Length]) && IsMainScreenInFront)
            {
                MostTaps = Math.Max(MostTaps, taps.Count);
                return true;
            }
        }
        return false;
    }

    bool TapExit()
    {
        var areas = TouchAreas.Reachable();
        var exit = exits.Select(id => areas.Find(area => area.ElementCid == id)).FirstOrDefault(static area => area != null)
            ?? areas.Find(static area => TouchAreas.Name(area) == "duel_result/leave");
        if (exit == null) return false;
        if (exit.ElementCid == "sign_in") client.FillLogin(account);
        if (exit.ElementCid == "create")
        {
            client.Tap("create_view", "dice");
            stage.Wait(0.5);
        }
        taps.Add(TouchAreas.Name(exit));
        var point = TouchAreas.Middle(exit);
        client.Tap(point.X, point.Y);
        return true;
    }

    bool Walks(Key direction)
    {
        var character = Player?.Visit?.Character;
        var start = character?.Position ?? default;
        client.Press(direction, 0.4);
        stage.Wait(0.3);
        return character != null && character == Player?.Visit?.Character && Vector3.Distance(start, character.Position) > 0.5f
            && ActorManager.Instance.Player is { } player && Vector3.Distance(player.Pos, character.Position) < 3;
    }
}
