using Vorn.UI;

namespace Vorn.Core;

/// <summary>Stand-in: the warnings that float in the middle of the screen.</summary>
public sealed class WarningTextManager : HudStandIn
{
    public static WarningTextManager Instance => Shared.Of<WarningTextManager>();

    public void Show(int textId) { }

    public void Show(string? text) { }
}
