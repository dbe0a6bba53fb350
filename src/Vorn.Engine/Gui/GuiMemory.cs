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
/// Assigns control ids and keeps per-control state between passes. A control is identified as the n-th of its kind in its
/// group, so adding or removing one only changes the ids of later controls of the same kind.
/// </summary>
sealed class GuiMemory
{
    readonly Dictionary<ulong, int> counts = [];
    readonly Dictionary<ulong, ControlState> controls = [];
    readonly Stack<ControlState> pool = new();
    int pass;

    /// <summary>Id of the current row, column or component.</summary>
    public ulong Group { get; set; }

    public void BeginPass()
    {
        pass++;
        counts.Clear();
    }

    public void BeginComponent(int serial) => Group = Hash(0, (ulong)serial);

    public ulong NextId(ControlKind kind)
    {
        var ofKind = Hash(Group, (ulong)kind);
        ref var count = ref CollectionsMarshal.GetValueRefOrAddDefault(counts, ofKind, out _);
        return Hash(ofKind, (ulong)++count);
    }

    public ControlState StateOf(ulong control)
    {
        ref var state = ref CollectionsMarshal.GetValueRefOrAddDefault(controls, control, out var known);
        if (!known)
        {
            state = pool.TryPop(out var old) ? old : new ControlState();
            state.Height = 0;
        }
        state!.LastPass = pass;
        return state;
    }

    /// <summary>Returns the state of controls not used in the last two passes to the pool.</summary>
    public void ReleaseUnused()
    {
        foreach (var (control, state) in controls)
        {
            if (state.LastPass >= pass - 1) continue;
            controls.Remove(control);
            pool.Push(state);
        }
    }

    // Multiplicative hash with an xor-fold, which spreads small numbers over all bits.
    static ulong Hash(ulong a, ulong b)
    {
        var mixed = (a + b + 1) * 0x9E3779B97F4A7C15;
        return mixed ^ (mixed >> 32);
    }
}

/// <summary>State that a control or group keeps between passes.</summary>
sealed class ControlState
{
    string measuredText = "";
    TextSettings measuredWith;
    Vector2 measured;

    public int LastPass { get; set; }

    public TextGenerator Text { get; } = new();

    /// <summary>For a row, its height when it was last closed.</summary>
    public float Height { get; set; }

    /// <summary>Returns the size of a text, cached while the text and settings are unchanged.</summary>
    public Vector2 Measure(string text, GuiStyle style, float width)
    {
        var settings = style.For(new Vector2(width, 0));
        if (text == measuredText && settings == measuredWith) return measured;
        measuredText = text;
        measuredWith = settings;
        if (width <= 0) width = Text.PreferredWidth(text, settings);
        return measured = new Vector2(width, Text.PreferredHeight(text, settings));
    }
}
