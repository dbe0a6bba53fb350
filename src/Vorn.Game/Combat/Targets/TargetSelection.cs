using static Vorn.Core.BattleTargetManager;

namespace Vorn.Core;

/// <summary>The player's current targets, and the rules by which each is found, kept and dropped.</summary>
/// <param name="stopTravel">Stops automatic travel; called when the player mode finds a target.</param>
sealed class TargetSelection(ITargetWorld world, TargetRules rules, TargetSearch search, Action stopTravel)
{
    public const float DefaultFixedRange = 10;

    /// <summary>The server time in milliseconds at which the hand pick ends; null for a pick without a limit.</summary>
    long? handPickEnd;

    public EFixedTargetType Mode { get; set; }

    /// <summary>The search radius of the player and monster modes, in metres.</summary>
    public float FixedRange { get; set; } = DefaultFixedRange;

    /// <summary>Found automatically in every frame. Like the next two, it may have died since.</summary>
    public Actor? Temporary { get; private set; }

    public Actor? Locked { get; private set; }

    public Actor? HandPicked
    {
        get;
        private set
        {
            field = value;
            handPickEnd = null;
        }
    }

    /// <summary>Selected, but not to be fought.</summary>
    public Actor? Harmless { get; set; }

    /// <summary>The actor that gets the ring.</summary>
    public Actor? Marked => HandPicked.IsAlive() ? HandPicked : Locked ?? Temporary ?? Harmless;

    public void Clear() => Harmless = Locked = HandPicked = Temporary = null;

    public void SetTemporary(Actor? actor)
    {
        Temporary = actor;
        Harmless = null;
    }

    public void LockTemporary()
    {
        Locked = Temporary;
        Temporary = null;
    }

    /// <param name="actor">Null drops the hand selection.</param>
    public void PickAndLock(Actor? actor) => Locked = HandPicked = actor;

    public void PickHarmless(Actor actor) => Harmless = HandPicked = actor;

    /// <summary>Limits how long a hand pick that automatic battle would not have chosen is kept.</summary>
    public void LimitHandPick(float seconds)
    {
        if (HandPicked == null || world.Player is not { } player || search.HighestPriority(player).Contains(HandPicked)) return;
        handPickEnd = world.ServerTime + (long)MathF.Ceiling(seconds * 1000);
    }

    public void Update()
    {
        if (Harmless is { IsDestroy: true }) Harmless = null;
        if (world.Player is not { } player) return;
        if (HandPicked != null && (player.IsDead || world.IsOutOfRange(HandPicked))) PickAndLock(null);
        UpdateTemporary(Mode);
        if (!Locked.IsAlive() || world.IsOutOfRange(Locked) || !rules.Allows(Locked)) Locked = null;
    }

    public void UpdateTemporary(EFixedTargetType mode)
    {
        if (world.Player is not { } player) return;
        var seeksPlayers = mode == EFixedTargetType.player;
        if (seeksPlayers && Temporary == null) PickAndLock(null);
        if (world.ServerTime >= handPickEnd) Temporary = HandPicked = null;
        if (!Temporary.IsAlive() || world.IsOutOfRange(Temporary) || IsPardoned(Temporary)) Temporary = null;
        else if (IsKept(Temporary, mode)) return;
        if (seeksPlayers) Temporary = null;

        var radius = mode is EFixedTargetType.player or EFixedTargetType.monster ? FixedRange : world.SeekRadius;
        if (TargetSearch.Nearest(player, search.Candidates(mode, player), radius) is not { } nearest) return;
        if (seeksPlayers) stopTravel();
        SetTemporary(nearest);
    }

    /// <summary>Drops the targets that the policy no longer allows.</summary>
    public void ApplyPolicy()
    {
        if (!rules.Allows(Temporary))
        {
            Temporary = null;
            UpdateTemporary(Mode);
        }
        if (!rules.Allows(Locked)) Locked = null;
        if (!rules.Allows(HandPicked)) HandPicked = null;
    }

    /// <summary>
    /// Returns whether the target is a player who may no longer be attacked, for example because the malice entry has expired.
    /// The scripts' order and the player mode can offer such players on purpose.
    /// </summary>
    bool IsPardoned(Actor target) =>
        Mode != EFixedTargetType.player && search.AttackOrder == null && target.IsOnlinePlayer() && !rules.Allows(target);

    /// <summary>Returns whether the temporary target stays even when another candidate is nearer.</summary>
    bool IsKept(Actor target, EFixedTargetType mode) => mode switch
    {
        EFixedTargetType.monster => false,
        EFixedTargetType.player => target.IsOnlinePlayer(),
        _ => target.IsOnlinePlayer() || (target.IsBoss() && rules.Policy != EAttackPolicy.defense),
    };
}
