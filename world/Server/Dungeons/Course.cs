using CusProtobuf;

namespace Vorn.Server;

/// <summary>One player's way through the phases of a dungeon. It switches the map's nodes and reports its state.</summary>
sealed class Course
{
    /// <summary>In seconds. A client that lacks a story never reports its end.</summary>
    const float StoryTimeout = 20;

    readonly PlayerCharacter character;
    readonly MapInstance map;
    readonly double startTime;

    /// <summary>Includes the dead, which have left the map.</summary>
    readonly Monster[] monsters;

    int index, reportedKills;
    double phaseStartTime;
    bool hasStoryEnded;

    public Course(PlayerCharacter character)
    {
        this.character = character;
        map = character.Map;
        monsters = [.. map.Entities.OfType<Monster>()];
        startTime = phaseStartTime = map.Now;
    }

    /// <summary>Raised when a phase has begun.</summary>
    public event Action? Advanced;

    /// <summary>Raised when the last phase has ended.</summary>
    public event Action? Ended;

    public Phase Phase => map.Data.Phases[index];

    /// <summary>The last phase is the time after the victory.</summary>
    public bool IsCleared => index == map.Data.Phases.Length - 1;

    int Kills => monsters.Count(static monster => monster.IsDead);

    IEnumerable<Monster> Quarry => monsters.Where(monster => monster.SpawnId == Phase.Spawn);

    double Elapsed => map.Now - phaseStartTime;

    bool IsPhaseOver => Phase switch
    {
        { Story: not 0 } => hasStoryEnded || Elapsed >= StoryTimeout,
        { Spawn: not 0 } => Quarry.All(static monster => monster.IsDead),
        { Point: not 0 } => character.Position.DistanceTo(map.Data.Nodes.FindDestination(Phase.Point)!.Position) <= Phase.Radius,
        _ => Elapsed >= Phase.Seconds,
    };

    public void Start()
    {
        SendState();
        Begin(previous: []);
        map.Ticking += Tick;
    }

    /// <summary>Sends the whole state, to a client that has loaded the map.</summary>
    public void SendState() =>
        character.Client?.Post(new DupPropInitRsp { createTime = map.ToServerTime(startTime), prop = Describe() });

    /// <returns>False unless the node is the story that the current phase waits for.</returns>
    public bool EndStory(int node)
    {
        if (node == 0 || node != Phase.Story) return false;
        return hasStoryEnded = true;
    }

    void Tick()
    {
        if (!IsPhaseOver)
        {
            if (Kills != reportedKills) SendChanges();
        }
        else if (IsCleared)
        {
            map.Ticking -= Tick;
            Ended?.Invoke();
        }
        else
        {
            var previous = Phase.Nodes;
            index++;
            phaseStartTime = map.Now;
            hasStoryEnded = false;
            Begin(previous);
        }
    }

    /// <summary>A node that both phases list stays active.</summary>
    void Begin(int[] previous)
    {
        foreach (var node in previous.Except(Phase.Nodes)) map.FinishNode(node);
        foreach (var node in Phase.Nodes.Except(previous)) map.ActivateNode(node);
        SendChanges();
        character.Client?.Post(new DupPhaseRsp { phase = Phase.Id, phaseTime = (int)MathF.Ceiling(Phase.Seconds) });
        Advanced?.Invoke();
    }

    void SendChanges()
    {
        reportedKills = Kills;
        character.Client?.Post(new DupPropUpdateRsp { prop = Describe() });
    }

    PDupProp Describe() => new()
    {
        dupPhase = Phase.Id,
        phaseEndTime = Phase.Seconds > 0 ? map.ToServerTime(phaseStartTime + Phase.Seconds) : 0,
        killMonsterNum = Kills,
        playCount =
        {
            new PPlayCount { key = "slain", value = Quarry.Count(static monster => monster.IsDead) },
            new PPlayCount { key = "quarry", value = Quarry.Count() },
        },
        statisticCount = { new PPlayCount { key = "seconds", value = (long)(phaseStartTime - startTime) } },
    };
}
