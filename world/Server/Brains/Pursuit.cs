using System.Numerics;

namespace Vorn.Server;

/// <summary>Closes in on a target and uses the creature's skills on it, preferring those that come later in its list.</summary>
/// <param name="pause">The seconds between the end of one skill and the next action.</param>
sealed class Pursuit(Casting casting, double pause)
{
    /// <summary>In seconds. Each new path costs every watching client a message.</summary>
    const double PathInterval = 0.5;

    /// <summary>The pursuer walks to this fraction of its reach, so that the target can't leave it with a small step.</summary>
    const float Closeness = 0.75f;

    double nextPathTime;

    /// <summary>Plays the current skill to its end, with the rest of its combo or its follow-up.</summary>
    /// <returns>False once the creature is free to act.</returns>
    public bool Continue(Creature self, Creature? target)
    {
        if (self.Skills.Latest is not { } cast || self.Map.Now >= cast.EndTime + pause) return false;
        if (self.Map.Now + Simulation.HalfTick < cast.KeyTime) return true;
        if (Array.Find(self.Kind.Skills, skill => skill.Id == cast.Skill.Rule.Then) is { } followUp)
            casting.Start(self, followUp, 0, self.Position, cast.Facing, target: 0);
        else if (target != null && Casting.CanStart(self, cast.Skill, cast.MotionIndex + 1))
            Cast(self, cast.Skill, cast.MotionIndex + 1, target);
        return true;
    }

    public void Attack(Creature self, Creature target)
    {
        if (self.Kind.Skills is not [var basic, ..] skills) return;
        var distance = self.Position.DistanceTo(target.Position);
        if (Array.FindLast(skills, IsUsable) is { } chosen) Cast(self, chosen, 0, target);
        else if (distance > Reach(basic, target)) Approach(self, target, Reach(basic, target) * Closeness);

        bool IsUsable(Skill skill) => skill is { DashSpeed: 0, Motions.Length: > 0 } &&
            distance <= Reach(skill, target) && Casting.CanStart(self, skill, 0);
    }

    static float Reach(Skill skill, Creature target) => skill.Row.castDist + target.Kind.Radius;

    void Cast(Creature self, Skill skill, int motion, Creature target) =>
        casting.Start(self, skill, motion, self.Position, target.Position - self.Position, target.Uid);

    void Approach(Creature self, Creature target, float gap)
    {
        if (self.Map.Now < nextPathTime) return;
        nextPathTime = self.Map.Now + PathInterval;
        var beside = target.Position + ((self.Position - target.Position).DirectionOr(Vector3.UnitZ) * gap);
        var goal = self.Map.Ground.Slide(target.Position, beside);
        if (!self.IsMoving || self.Destination.DistanceTo(goal) > gap * (1 - Closeness)) self.WalkTo(goal);
    }
}
