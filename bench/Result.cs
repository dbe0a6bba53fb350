namespace Vorn.Bench;

/// <summary>What was measured: a ratio of our time to theirs, or a number of its own, and the most that is good enough.</summary>
sealed record Result(string Name, double Value, double AtMost, string Details = "")
{
    public bool IsGood => Value <= AtMost;
}
