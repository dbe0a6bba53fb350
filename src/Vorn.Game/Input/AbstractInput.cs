using Vorn.UI;

namespace Vorn.Core;

/// <summary>A device that the player's wishes come from.</summary>
public abstract class AbstractInput
{
    protected UISelection uiSelection { get; private set; } = null!;

    public abstract void Init();

    public abstract void CheckClick();

    public abstract void Destroy();

    /// <param name="uiSelection">Gets what it reports.</param>
    public void Update(UISelection uiSelection)
    {
        this.uiSelection = uiSelection;
        CheckClick();
    }
}
