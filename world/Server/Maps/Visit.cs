namespace Vorn.Server;

/// <summary>
/// A player's stay on one map. It outlives a lost connection, so that the player returns to the same copy of a dungeon.
/// </summary>
sealed class Visit(Player player, PlayerCharacter character)
{
    View? view;

    public PlayerCharacter Character => character;

    public MapInstance Map => character.Map;

    public MoveValidator Moves { get; } = new(character);

    public RushBudget Rushes { get; } = new(character.Kind.RushSpeed);

    /// <summary>Null until the client has loaded a dungeon that has phases.</summary>
    public Course? Course { get; set; }

    /// <summary>Receives the id of a node that the client reports as finished, and returns false to refuse the report.</summary>
    public Func<int, bool>? AcceptNodeReport { get; set; }

    /// <summary>The herb that the player has started to gather, and when.</summary>
    public (Herb Herb, double Time)? Gathering { get; set; }

    /// <summary>True from the time the client has loaded the map until it leaves or is disconnected.</summary>
    public bool IsRunning => view is { IsOpen: true };

    /// <summary>True if the client awaits the end of a teleport, which it can only handle once the map is loaded.</summary>
    public bool EndsTeleport { get; set; }

    /// <summary>
    /// Describes the surroundings to a client that starts loading, so that their models are ready when its loading screen
    /// lifts.
    /// </summary>
    public void BeginLoading()
    {
        CloseView();
        view = new View(character, player.Outbox, player.Language);
        Map.Add(view);
        view.Update();
        player.Outbox.Flush(character.Position);
    }

    /// <summary>Shows the character to the others.</summary>
    /// <returns>False if the client wasn't loading.</returns>
    public bool Start()
    {
        if (view is not { IsOpen: false }) return false;
        Moves.Restart();
        Map.Add(character);
        Map.Open(view);
        return true;
    }

    /// <summary>Sends what has changed in this tick. Changes pile up in the outbox while the client is loading.</summary>
    public void Synchronize()
    {
        if (view is not { IsOpen: true }) return;
        view.Update();
        player.Outbox.Flush(character.Position);
    }

    public void Leave()
    {
        CloseView();
        Map.Remove(character);
    }

    void CloseView()
    {
        if (character.IsMoving) character.StopAt(character.Position);
        character.Skills.Interrupt();
        if (view != null) Map.Remove(view);
        view = null;
        player.Outbox.Clear();
    }
}
