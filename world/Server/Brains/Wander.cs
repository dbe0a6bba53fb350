using System.Numerics;

namespace Vorn.Server;

/// <summary>Walks to a goal, rests there for a few seconds, and picks the next goal.</summary>
sealed class Wander(Func<Vector3> pickGoal, Random random) : IBrain
{
    const double MinRest = 4, MaxRest = 8;

    /// <summary>The first rest may be short, so that a map is in motion when its first player arrives.</summary>
    double rest = random.NextDouble() * MaxRest;

    public void Think(Creature self)
    {
        if (self.IsMoving) return;
        rest -= Simulation.TickInterval.TotalSeconds;
        if (rest > 0) return;
        rest = double.Lerp(MinRest, MaxRest, random.NextDouble());
        self.WalkTo(pickGoal());
    }
}
