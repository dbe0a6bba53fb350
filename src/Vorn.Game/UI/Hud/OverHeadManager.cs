/*
 * Takes the overhead-name calls that HUDManager forwards, on one shared instance; the methods
 * declared here have empty bodies and draw nothing.
 */
using Vorn.Core;

namespace Vorn.UI;

/// <summary>Stand-in: the names above actors.</summary>
public sealed class OverHeadManager : HudStandIn
{
    public static OverHeadManager Instance => Shared.Of<OverHeadManager>();

    public void ShowHUDName(Actor actor, EHUDType hudType) { }

    public void ResetShowHUDName(Actor actor) { }

    public void HideHUDName(Actor act) { }

    public void ResetNameByMaliceActor(Actor actor) { }
}
