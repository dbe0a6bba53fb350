using CusProtobuf;

namespace Vorn.Server;

/// <summary>A character's victims or aggressors, each until a while after the last blow.</summary>
sealed class MaliceList
{
    /// <summary>In seconds. An entry is only renewed after the interval, so that not every blow sends one.</summary>
    const double Duration = 30, RenewalInterval = 5;

    readonly Dictionary<long, double> endTimes = [];

    public bool Contains(Character other) => other.Map.Now < endTimes.GetValueOrDefault(other.Role.Id);

    /// <returns>The entry to send; null if the client's is recent enough.</returns>
    public MaliceEle? Add(Character other, Language language)
    {
        var end = other.Map.Now + Duration;
        if (endTimes.TryGetValue(other.Role.Id, out var before) && end - before < RenewalInterval) return null;
        endTimes[other.Role.Id] = end;
        var endSeconds = (int)(other.Map.ToServerTime(end) / 1000);
        return new MaliceEle { playerId = other.Role.Id, nick = other.NameIn(language), endTime = endSeconds };
    }

    public void Clear() => endTimes.Clear();
}
