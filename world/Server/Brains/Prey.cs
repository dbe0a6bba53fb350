namespace Vorn.Server;

/// <summary>A monster that never attacks. When it is hurt it freezes for a moment, then bolts a short way.</summary>
sealed class Prey(IBrain idle, Random random) : IBrain
{
    /// <summary>In seconds. Long enough for the next blow of a combo to land.</summary>
    const double FreezeTime = 0.6;

    /// <summary>In metres, and in degrees to either side of straight away.</summary>
    const float FleeDistance = 4, MaxSwerve = 50;

    double seenFightTime = double.NegativeInfinity;
    double? fleeTime;

    public void Think(Creature self)
    {
        if (self.LastFightTime > seenFightTime)
        {
            seenFightTime = self.LastFightTime;
            if (fleeTime is null && self.IsMoving) self.StopAt(self.Position);
            fleeTime ??= self.Map.Now + FreezeTime;
        }
        if (self.Threats.Attackers.FirstOrDefault() is not { } attacker)
        {
            fleeTime = null;
            self.Health = self.MaxHealth;
            idle.Think(self);
        }
        else if (self.Map.Now >= fleeTime)
        {
            fleeTime = null;
            var yaw = (self.Position - attacker.Position).ToYaw() + float.Lerp(-MaxSwerve, MaxSwerve, random.NextSingle());
            self.WalkTo(self.Map.Ground.Slide(self.Position, self.Position + (Vectors.FromYaw(yaw) * FleeDistance)));
        }
    }
}
