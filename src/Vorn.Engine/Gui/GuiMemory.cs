using System.Numerics;
using System.Runtime.InteropServices;

namespace Vorn.Engine;

enum ControlKind
{
    Group,
    Text,
    Size,
    Button,
    TextField,
    Toggle,
    Slider,
    Cover,
    Scroll,
}

/// <summary>
/// Knows controls again from pass to pass without their being named: a control is the n-th of its kind in its group. So one
/// that comes or goes only shifts those of its own kind behind it.
/// </summary>
sealed class GuiMemory
{
    readonly Dictionary<ulong, int> counts = [];
    readonly Dictionary<ulong, Kept> controls = [];
    readonly Stack<Kept> spare = new();
    int pass;

    /// <summary>The row, column or component that controls are being drawn in.</summary>
    public ulong Group { get; set; }

    public void BeginPass()
    {
        pass++;
        counts.Clear();
    }

    public void BeginComponent(int serial) => Group = Join(0, (ulong)serial);

    public ulong Next(ControlKind kind)
    {
        var ofKind = Join(Group, (ulong)kind);
        ref var count = ref CollectionsMarshal.GetValueRefOrAddDefault(counts, ofKind, out _);
        return Join(ofKind, (ulong)++count);
    }

    public Kept Of(ulong control)
    {
        ref var kept = ref CollectionsMarshal.GetValueRefOrAddDefault(controls, control, out var known);
        if (!known)
        {
            kept = spare.TryPop(out var old) ? old : new Kept();
            kept.Height = 0;
        }
        kept!.LastPass = pass;
        return kept;
    }

    /// <summary>Frees what belongs to controls that neither of the last two passes had.</summary>
    public void Forget()
    {
        foreach (var (control, kept) in controls)
        {
            if (kept.LastPass >= pass - 1) continue;
            controls.Remove(control);
            spare.Push(kept);
        }
    }

    // Multiplying by an odd number and folding the upper half back spreads small numbers over all bits.
    static ulong Join(ulong a, ulong b)
    {
        var mixed = (a + b + 1) * 0x9E3779B97F4A7C15;
        return mixed ^ (mixed >> 32);
    }
}

/// <summary>What a control or a group keeps between passes.</summary>
sealed class Kept
{
    string measuredText = "";
    TextSettings measuredWith;
    Vector2 measured;

    public int LastPass { get; set; }

    public TextGenerator Text { get; } = new();

    /// <summary>Of a row, when it was last closed.</summary>
    public float Height { get; set; }

    /// <summary>Room that a text takes; one that hasn't changed isn't measured again.</summary>
    public Vector2 Measure(string text, GuiStyle style, float width)
    {
        var settings = style.For(new Vector2(width, 0));
        if (text == measuredText && settings == measuredWith) return measured;
        (measuredText, measuredWith) = (text, settings);
        if (width <= 0) width = Text.PreferredWidth(text, settings);
        return measured = new Vector2(width, Text.PreferredHeight(text, settings));
    }
}
