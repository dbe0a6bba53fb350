using System.Numerics;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// The areas that fingers hold, one entry for each press that has hit one. Callbacks may press, release and remove areas
/// while the list is walked, so an entry is blanked first and goes when no walk is on.
/// </summary>
sealed class PressedAreas
{
    readonly List<(UITriggerAera? Area, int Finger)> entries = [];
    int walks;

    /// <inheritdoc cref="UITriggerAera.DoPress"/>
    public bool Press(UITriggerAera area, int finger, Vector2 pos)
    {
        entries.Add((area, finger));
        return Guarded(() => area.DoPress(finger, pos), otherwise: true);
    }

    /// <summary>Drops the entries for which the call answers false or fails.</summary>
    public void Sift(Func<UITriggerAera, int, bool> keep)
    {
        walks++;
        var count = entries.Count;
        for (var i = 0; i < count; i++)
        {
            var (area, finger) = entries[i];
            if (area != null && !Guarded(() => keep(area, finger), otherwise: false)) entries[i] = default;
        }
        if (--walks == 0) entries.RemoveAll(static entry => entry.Area == null);
    }

    static bool Guarded(Func<bool> call, bool otherwise)
    {
        try
        {
            return call();
        }
        catch (Exception e)
        {
            App.Current.Log.Exception(e);
            return otherwise;
        }
    }
}
