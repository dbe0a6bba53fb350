using Vorn.Core;

namespace Vorn.UI;

/// <summary>What <see cref="OverHeadManager"/> knows about one actor.</summary>
public sealed class ActorHUDState(Actor? act, EHUDType hType, HUDUIComp? comp)
{
    /// <summary>Null marks the record as free.</summary>
    public Actor? actor = act;

    public EHUDType hudType = hType;

    /// <summary>Null while the actor is dead or off screen.</summary>
    public HUDUIComp? hudUI = comp;

    public void LateUpdatePos()
    {
        if (actor != null && hudUI is { isShow: true }) hudUI.OnLateProcess();
    }

    public void ResetShow()
    {
        if (actor != null) hudUI?.ResetShow(actor);
    }

    public void ClearData()
    {
        actor = null;
        hudType = EHUDType.None;
        hudUI = null;
    }
}
