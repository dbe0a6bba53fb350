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
        return TryInvoke(() => area.DoPress(finger, pos), fallback: true);
    }

    /// <summary>Removes the entries for which the predicate returns false or throws.</summary>
    public void RetainWhere(Func<UITriggerAera, int, bool> keep)
    {
        iterationDepth++;
        var count = entries.Count;
        for (var i = 0; i < count; i++)
        {
            var (area, finger) = entries[i];
            if (area != null && !TryInvoke(() => keep(area, finger), fallback: false)) entries[i] = default;
        }
        if (--iterationDepth == 0) entries.RemoveAll(static entry => entry.Area == null);
    }

    static bool TryInvoke(Func<bool> call, bool fallback)
    {
        try
        {
            return call();
        }
        catch (Exception e)
        {
            App.Current.Log.Exception(e);
            return fallback;
        }
    }
}
