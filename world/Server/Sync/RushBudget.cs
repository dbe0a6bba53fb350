namespace Vorn.Server;

/// <summary>
/// Limits how far a character may rush. The budget covers a rush to each new target of a fight, but refills too slowly for a
/// chain of rushes to be a way to travel.
/// </summary>
sealed class RushBudget(float rushSpeed)
{
    /// <summary>In metres.</summary>
    const float Capacity = 15;

    /// <summary>In metres per second.</summary>
    const float Refill = 2;

    float left = Capacity, lastLength;
    double lastTime;

    public bool TrySpend(float length, double now)
    {
        // A rush that replaces an unfinished one gets the rest of that one back.
        var elapsed = (float)(now - lastTime);
        left = MathF.Min(left + (elapsed * Refill) + MathF.Max(lastLength - (elapsed * rushSpeed), 0), Capacity);
        lastTime = now;
        lastLength = length <= left ? length : 0;
        left -= lastLength;
        return lastLength > 0;
    }
}
