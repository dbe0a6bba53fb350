using Vorn.Core;

namespace Vorn.UI;

/// <summary>Stand-in: floating damage numbers.</summary>
public sealed class FlynumManager : HudStandIn
{
    public static FlynumManager Instance => Shared.Of<FlynumManager>();

    public void ChangeLanaguge() { } // sic

    public void ShowFlyNum(FlyNumRequest request) { }
}
