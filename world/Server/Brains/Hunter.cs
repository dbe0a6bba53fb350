using System.Numerics;

namespace Vorn.Server;

/// <summary>A bot that hunts around its home and rests between fights. It always defends itself.</summary>
/// <param name="isQuarry">Chooses among the creatures that the bot may harm.</param>
/// <param name="range">In metres from home; a quarry beyond it is left alone.</param>
/// <param name="rest">The seconds between two hunts.</param>
sealed class Hunter(Vector3 home, float range, double rest, Func<Creature, bool> isQuarry, IBrain idle, Pursuit pursuit) : IBrain
{
    /// <summary>A fight that has begun goes on up to this many metres beyond the range.</summary>
    const float ChaseRange = 8;

    Creature? target;
    double nextHuntTime;

    public void Think(Creature self)
    {
        if (target != null && !CanFight(self, target, range + ChaseRange))
        {
            target = null;
            nextHuntTime = self.Map.Now + rest;
        }
        if (pursuit.Continue(self, target)) return;
        target ??= self.Threats.Attackers.FirstOrDefault(attacker => CanFight(self, attacker, range + ChaseRange));
        target ??= FindQuarry(self);
        if (target != null) pursuit.Attack(self, target);
        else idle.Think(self);
    }

    bool CanFight(Creature self, Creature other, float distance) =>
        home.DistanceTo(other.Position) <= distance && Hostility.CanHarm(self, other);

    Creature? FindQuarry(Creature self) => self.Map.Now < nextHuntTime ? null : self.Map.Creatures
        .Where(other => CanFight(self, other, range) && isQuarry(other)).MinBy(other => self.Position.DistanceTo(other.Position));
}
