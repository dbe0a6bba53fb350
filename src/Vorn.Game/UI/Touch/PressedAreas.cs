using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The currently pressed areas, one entry per press. Callbacks may press, release or remove areas during iteration, so removed
/// entries are cleared first and compacted when the outermost iteration ends.
/// </summary>
sealed class PressedAreas
{
    readonly List<(UITriggerAera? Area, int Finger)> entries = [];
    int iterationDepth;

    /// <inheritdoc cref="UITriggerAera.DoPress"/>
    public bool Press(UITriggerAera area, int finger, Vector2 pos)
    {
        entries.Add((area, finger));
        return TryInvoke(static (area, finger, pos) => area.DoPress(finger, pos), area, finger, pos, fallback: true);
    }

    /// <summary>Passes a move to the finger's areas. Runs in every frame of a touch, so it must not allocate.</summary>
    public void Move(int finger, Vector2 pos) => RetainWhere(
        (finger, pos), static (area, pressedBy, move) => pressedBy != move.finger || area.DoMove(move.finger, move.pos));

    /// <summary>Returns whether the finger's press went to an area that a pinch may take it from.</summary>
    public bool YieldsToPinch(int finger) =>
        entries.Exists(entry => entry.Finger == finger && entry.Area is { YieldsToPinch: true });

    /// <summary>Removes the entries for which the predicate returns false or throws.</summary>
    public void RetainWhere(Func<UITriggerAera, int, bool> keep) =>
        RetainWhere(keep, static (area, finger, keep) => keep(area, finger));

    void RetainWhere<T>(T state, Func<UITriggerAera, int, T, bool> keep)
    {
        iterationDepth++;
        var count = entries.Count;
        for (var i = 0; i < count; i++)
        {
            var (area, finger) = entries[i];
            if (area != null && !TryInvoke(keep, area, finger, state, fallback: false)) entries[i] = default;
        }
        if (--iterationDepth == 0) entries.RemoveAll(static entry => entry.Area == null);
    }

    static bool TryInvoke<T>(Func<UITriggerAera, int, T, bool> call, UITriggerAera area, int finger, T state, bool fallback)
    {
        try
        {
            return call(area, finger, state);
        }
        catch (Exception e)
        {
            App.Current.Log.Exception(e);
            return fallback;
        }
    }
}
