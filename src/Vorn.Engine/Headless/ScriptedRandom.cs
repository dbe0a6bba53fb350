namespace Vorn.Engine.Headless;

/// <summary>Draws the numbers that a test has chosen, in their order. It fails for one that a fair draw couldn't give.</summary>
public sealed class ScriptedRandom(params int[] draws) : Random
{
    int next;

    public override int Next() => Next(0, int.MaxValue);

    public override int Next(int maxValue) => Next(0, maxValue);

    public override int Next(int minValue, int maxValue)
    {
        if (next == draws.Length) throw new InvalidOperationException("The test has chosen no more numbers.");
        var draw = draws[next++];
        if (draw >= minValue && draw < maxValue) return draw;
        throw new InvalidOperationException($"{draw} isn't in {minValue}..{maxValue - 1}.");
    }

    protected override double Sample() => 0;
}
