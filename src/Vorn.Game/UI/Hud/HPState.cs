namespace Vorn.UI;

/// <summary>Remembers current and maximum health, to detect changes.</summary>
public struct HPState
{
    public const double HP_EQUAL = 0.01;

    /// <summary>Absorbs rounding: 100.01 - 100 is slightly more than 0.01 in floating point.</summary>
    const double RoundingSlack = 1e-6;

    public double curHP, maxHp;

    /// <inheritdoc cref="Set"/>
    public HPState(double chp, double mhp) => Set(chp, mhp);

    /// <summary>From 0 to 1.</summary>
    public double Percent { get; private set; }

    public static bool IsHpEqual(double hp0, double hp1) => Math.Abs(hp0 - hp1) <= HP_EQUAL + RoundingSlack;

    /// <param name="mhp">Must be positive.</param>
    public void Set(double chp, double mhp)
    {
        Percent = chp / mhp;
        curHP = chp;
        maxHp = mhp;
    }

    public readonly bool IsTheSame(double chp, double mhp) => IsHpEqual(curHP, chp) && IsHpEqual(maxHp, mhp);
}
