using CusProtobuf;

namespace Vorn.Server;

/// <param name="End">On the map's clock.</param>
sealed record Buff(int Id, BuffRule Rule, Creature Source, int Stacks, double End)
{
    public PBuffInfo ToMessage() =>
        new() { buffId = Id, sourceUid = (int)Source.Uid, stackNum = Stacks, endTime = Source.Map.ToServerTime(End) };
}

/// <summary>The buffs on one creature, at most one of each id.</summary>
sealed class BuffSet
{
    const double PulseInterval = 1;

    readonly Dictionary<int, double> pulseTimes = [];

    /// <summary>Replaced on each change, so a view can keep the array that it last sent and compare.</summary>
    public Buff[] All { get; private set; } = [];

    public bool IsStunned => Array.Exists(All, static buff => buff.Rule.Stuns);

    public bool IsShielded => Array.Exists(All, static buff => buff.Rule.Shields);

    /// <summary>Adds the buff, or renews it with one more stack. Renewing doesn't delay its next pulse.</summary>
    public void Add(int id, BuffRule rule, Creature source, double now)
    {
        var old = Array.Find(All, buff => buff.Id == id);
        if (old is null) pulseTimes[id] = now + PulseInterval;
        var stacks = Math.Min((old?.Stacks ?? 0) + 1, rule.Stacks);
        All = [.. All.Where(buff => buff.Id != id), new Buff(id, rule, source, stacks, now + rule.Lasts)];
    }

    public void Remove(Buff buff) => All = Array.FindAll(All, other => other.Id != buff.Id);

    public void Clear() => All = [];

    /// <summary>Returns true once for each second that the buff has lasted.</summary>
    public bool TakePulse(Buff buff, double now)
    {
        if (now < pulseTimes[buff.Id]) return false;
        pulseTimes[buff.Id] += PulseInterval;
        return true;
    }
}
