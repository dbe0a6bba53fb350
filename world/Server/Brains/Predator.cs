using System.Numerics;

namespace Vorn.Server;

/// <summary>A monster that attacks characters who come near or hurt it, and that goes home when it is lured too far.</summary>
sealed class Predator(Vector3 home, IBrain idle, Pursuit pursuit) : IBrain
{
    /// <summary>In metres: from the monster to its prey, and from the monster to its home.</summary>
    const float SightRange = 6, LeashRange = 15;

    /// <summary>In seconds. Clients must know a new monster and have its model before they can show its warning.</summary>
    const double WakeDelay = 1;

    Creature? target;
    double? wakeTime;

    public void Think(Creature self)
    {
        if (self.Map.Now < (wakeTime ??= self.Map.Now + WakeDelay)) return;
        if (self.IsEvading)
        {
            if (!self.IsMoving) Recover(self);
            return;
        }
        if (pursuit.Continue(self, target)) return;
        var wasFighting = target != null;
        if (target is null || !Hostility.CanHarm(self, target)) target = FindTarget(self);
        if (target != null && self.Position.DistanceTo(home) <= LeashRange) pursuit.Attack(self, target);
        else if (wasFighting || target != null) GoHome(self);
        else idle.Think(self);
    }

    static Creature? FindTarget(Creature self) =>
        self.Threats.Attackers.FirstOrDefault(attacker => Hostility.CanHarm(self, attacker)) ??
        // Bots that only pass by are left alone.
        self.Map.Creatures.OfType<PlayerCharacter>()
            .Where(player => self.Position.DistanceTo(player.Position) <= SightRange && Hostility.CanHarm(self, player))
            .MinBy(player => self.Position.DistanceTo(player.Position));

    void GoHome(Creature self)
    {
        target = null;
        self.IsEvading = true;
        self.Buffs.Clear();
        self.WalkTo(home);
    }

    static void Recover(Creature self)
    {
        self.IsEvading = false;
        // On a course, wounds last: a player who falls loses time, but can always win in the end.
        if (self.Map.Data.Phases is []) self.Health = self.MaxHealth;
        self.Threats.Clear();
    }
}
