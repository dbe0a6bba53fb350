using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The range tests that all parts of target selection share.</summary>
static class TargetActors
{
    /// <summary>Height counts here, unlike in <see cref="GroundDistanceTo"/>.</summary>
    public static bool IsOutOfRange(this ITargetWorld world, Actor actor) =>
        world.Player is { } player && Vector3.Distance(player.Pos, actor.Pos) > world.SeekRadius;

    /// <summary>Returns whether the actor belongs to the candidate pool around the player.</summary>
    public static bool IsSelectable(this ITargetWorld world, Actor actor) => world.Player is { } player
        && actor.GUID != player.GUID && !actor.IsUnderPlayControl && actor.CanBeTabSelected() && !world.IsOutOfRange(actor);

    public static float GroundDistanceTo(this Actor from, Actor to) => (to.Pos - from.Pos).Horizontal().Length();
}
