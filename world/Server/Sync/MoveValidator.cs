using System.Numerics;

namespace Vorn.Server;

/// <summary>
/// Checks the positions that a client reports for its character. The character earns distance as time passes and spends it on
/// the walk from one report to the next, so frequent reports gain nothing and a wall costs the way around it.
/// </summary>
sealed class MoveValidator
{
    /// <summary>Allows for clocks and frame times that differ from the server's.</summary>
    const float SpeedTolerance = 1.3f;

    /// <summary>In metres. Allows for reports that the network delays by different amounts.</summary>
    const float Slack = 3;

    /// <summary>In seconds. A client may run this long without a report; standing still saves up no more than that.</summary>
    const float UnreportedTime = 1;

    readonly Creature creature;
    Vector3 lastPosition;
    double lastTime;
    float credit, legLength, legSpeed;

    public MoveValidator(Creature creature)
    {
        this.creature = creature;
        Begin(creature.Position, Slack);
        creature.Displaced += Restart;
    }

    /// <returns>The position on the mesh, or null if the character can't be there.</returns>
    public Vector3? Accept(Vector3 reported)
    {
        var ground = creature.Map.Ground;
        if (ground.Snap(reported) is not { } position || creature.Map.IsWallBetween(lastPosition, position)) return null;
        var left = Available() - ground.WalkingDistance(lastPosition, position);
        if (left < 0) return null;
        Begin(position, left);
        return position;
    }

    /// <summary>Allows for the leg that the accepted report announced, which may be long or faster than a walk.</summary>
    public void Expect(Vector3 goal, float speed)
    {
        legLength = lastPosition.DistanceTo(goal);
        legSpeed = speed;
    }

    /// <summary>Like <see cref="Expect"/>. The report after a leap or a rush is charged for the walk around obstacles.</summary>
    public void ExpectDash(Vector3 landing, float speed)
    {
        Expect(landing, speed);
        credit += creature.Map.Ground.WalkingDistance(lastPosition, landing) - legLength;
    }

    /// <summary>Continues from the creature's position, after the server has put it there.</summary>
    public void Restart() => Begin(creature.Position, MathF.Min(Available(), Slack));

    float Available()
    {
        var elapsed = (float)(creature.Map.Now - lastTime);
        // The character may have mounted since the report.
        var speed = MathF.Max(legSpeed, creature.Speed);
        var onLeg = MathF.Min(elapsed * speed, legLength);
        var earned = onLeg + ((elapsed - (onLeg / speed)) * creature.Speed);
        var limit = Slack + (SpeedTolerance * (legLength + (UnreportedTime * creature.Speed)));
        return MathF.Min(credit + (SpeedTolerance * earned), limit);
    }

    void Begin(Vector3 position, float newCredit)
    {
        lastPosition = position;
        lastTime = creature.Map.Now;
        credit = newCredit;
        legLength = 0;
        legSpeed = creature.Speed;
    }
}
