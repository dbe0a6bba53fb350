namespace Vorn.Engine.Headless;

/// <summary>Returns the given numbers in order. Throws if they run out or one is outside the requested range.</summary>
public sealed class ScriptedRandom(params int[] draws) : Random
{
    int next;

    public override int Next() => Next(0, int.MaxValue);

    public override int Next(int maxValue) => Next(0, maxValue);

    public override int Next(int minValue, int maxValue)
    {
        if (next == draws.Length) throw new InvalidOperationException("The scripted numbers have run out.");
        var draw = draws[next++];
        if (draw >= minValue && draw < maxValue) return draw;
        throw new InvalidOperationException($"{draw} isn't in {minValue}..{maxValue - 1}.");
    }

    protected override double Sample() => 0;
}
