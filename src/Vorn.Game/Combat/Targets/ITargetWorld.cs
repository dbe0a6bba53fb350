namespace Vorn.Core;

/// <summary>What target selection reads of the running game.</summary>
interface ITargetWorld
{
    Actor? Player { get; }

    /// <summary>All actors, in registry order.</summary>
    List<Actor> Actors { get; }

    /// <summary>Metres around the player in which targets are found and kept.</summary>
    float SeekRadius { get; }

    /// <summary>Milliseconds.</summary>
    long ServerTime { get; }

    /// <summary>Red names count only outdoors.</summary>
    bool IsOutdoor { get; }

    /// <summary>The map's rules protect even red-named players from a peaceful player.</summary>
    bool IsPeacefulMap { get; }

    /// <summary>On a quiz map a peaceful player may select every other player.</summary>
    bool IsQuizMap { get; }

    bool IsInSafeArea(Actor actor);
}
