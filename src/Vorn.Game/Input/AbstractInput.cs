using Vorn.UI;

namespace Vorn.Core;

/// <summary>A source of player input.</summary>
public abstract class AbstractInput
{
    protected UISelection uiSelection { get; private set; } = null!;

    public abstract void Init();

    public abstract void CheckClick();

    public abstract void Destroy();

    /// <param name="uiSelection">Receives this source's input events.</param>
    public void Update(UISelection uiSelection)
    {
        this.uiSelection = uiSelection;
        CheckClick();
    }
}
