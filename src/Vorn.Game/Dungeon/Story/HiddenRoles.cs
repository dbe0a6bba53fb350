namespace Vorn.Core;

/// <summary>The players that are hidden while a story shows actors in their place.</summary>
sealed class HiddenRoles
{
    readonly List<Actor> hidden = [];

    /// <summary>Hides these players, and shows all others that were hidden before.</summary>
    public void Set(Actor? first, Actor? second = null)
    {
        for (var i = hidden.Count - 1; i >= 0; i--)
        {
            if (hidden[i] == first || hidden[i] == second) continue;
            ActorPresentation.SetDisplayed(hidden[i], show: true);
            hidden.RemoveAt(i);
        }
        Hide(first);
        Hide(second);
    }

    /// <summary>Also hides a player again that has since revived or entered the map again, which makes it visible.</summary>
    void Hide(Actor? role)
    {
        if (role is not { NeedDisplay: true }) return;
        ActorPresentation.SetDisplayed(role, show: false);
        if (!hidden.Contains(role)) hidden.Add(role);
    }
}
