using System.Collections.Immutable;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Splits a boss's health into lines of alternating colours. The current line empties to reveal the next.</summary>
readonly struct BossHealth
{
    const int COLOR_COUNT = 4;

    static readonly Color COLOR_BG = new(0.0353f, 0.0353f, 0.0353f);

    // The last line has the last colour.
    static readonly ImmutableArray<BarColors> LineColors =
    [
        new(new Color(0.102f, 0, 0.102f), new Color(0.725f, 0, 0.882f), new Color(0.984f, 0, 1)),
        new(new Color(0.235f, 0, 0), new Color(0.596f, 0, 0), new Color(0.867f, 0.09f, 0.09f)),
        new(new Color(0, 0.184f, 0.047f), new Color(0, 0.655f, 0.169f), new Color(0.133f, 1, 0.137f)),
        new(new Color(0.729f, 0, 0), new Color(0.859f, 0.337f, 0), new Color(1, 0.5f, 0)),
    ];

    readonly ulong fullLines;

    public BossHealth(ulong hp, ulong maxHp, int lineCount)
    {
        HpPerLine = maxHp / (ulong)lineCount;
        if (HpPerLine > 0)
        {
            fullLines = hp / HpPerLine;
            LineHp = hp % HpPerLine;
        }
        LinesLeft = (int)Math.Min((ulong)lineCount - 1, fullLines) + 1;
    }

    /// <summary>0 if the boss has more lines than health.</summary>
    public ulong HpPerLine { get; }

    /// <summary>The health in the current line.</summary>
    public ulong LineHp { get; }

    public int LinesLeft { get; }

    public BarColors Front => ColorsOf(fullLines);

    public Color Back => fullLines > 0 ? ColorsOf(fullLines - 1).Main : COLOR_BG;

    static BarColors ColorsOf(ulong line) => LineColors[COLOR_COUNT - 1 - (int)(line % COLOR_COUNT)];
}
