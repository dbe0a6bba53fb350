using System.Diagnostics.CodeAnalysis;

namespace Vorn.Core;

static class ActorExtensions
{
    /// <summary>An actor that leaves the view is destroyed without dying, so both are tested.</summary>
    public static bool IsAlive([NotNullWhen(true)] this Actor? actor) => actor is { IsDead: false, IsDestroy: false };

    public static bool IsOnlinePlayer(this Actor actor) => actor.ActData.ActorType == EActorType.OnLinePlayer;

    public static bool IsBoss(this Actor actor) => actor.ActData is OnLineMonsterData monster && monster.IsBoss();

    /// <summary>Returns the registered actor that a companion, a mount or a pair of wings belongs to.</summary>
    public static Actor? FindOwner(this Actor actor) =>
        actor.ActData is ICompanionData data ? ActorManager.Instance.GetActorByUID(data.BelongID) : null;
}
