using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Tests on single actors that all parts of target selection share.</summary>
static class TargetActors
{
    /// <summary>An actor that leaves the view is destroyed without dying, so both are tested.</summary>
    public static bool IsAlive([NotNullWhen(true)] this Actor? actor) => actor is { IsDead: false, IsDestroy: false };

    public static bool IsOnlinePlayer(this Actor actor) => actor.ActData.ActorType == EActorType.OnLinePlayer;

    public static bool IsBoss(this Actor actor) => actor.ActData is OnLineMonsterData monster && monster.IsBoss();

    /// <summary>Height counts here, unlike in <see cref="GroundDistanceTo"/>.</summary>
    public static bool IsOutOfRange(this ITargetWorld world, Actor actor) =>
        world.Player is { } player && Vector3.Distance(player.Pos, actor.Pos) > world.SeekRadius;

    /// <summary>Returns whether the actor belongs to the candidate pool around the player.</summary>
    public static bool IsSelectable(this ITargetWorld world, Actor actor) => world.Player is { } player
        && actor.GUID != player.GUID && !actor.IsUnderPlayControl && actor.CanBeTabSelected() && !world.IsOutOfRange(actor);

    public static float GroundDistanceTo(this Actor from, Actor to) => (to.Pos - from.Pos).Horizontal().Length();
}
