using Vorn.Core;

namespace Vorn.UI;

public enum EScreenTextType
{
    EExp,
    max,
}

/// <summary>Stand-in: lines of text such as experience gains.</summary>
public sealed class ScreenTextManager : HudStandIn
{
    public static ScreenTextManager Instance => Shared.Of<ScreenTextManager>();

    public void ClearScreenText() { }

    public void Show(EScreenTextType eScreenTextType, string content) { }
}
