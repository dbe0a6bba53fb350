using Vorn.Engine;

namespace Vorn.UI;

/// <summary>An element's red dot, which is taken from the pool when it is first shown.</summary>
sealed class ElementBadge
{
    UIRedDot? redDot;

    public void Show(Transform parent, int count)
    {
        if (redDot == null)
        {
            redDot = UIRedDotManager.Instance.CreateDot();
            redDot.SetParent(parent);
        }
        redDot.Show(count);
    }

    public void Hide() => redDot?.Hide();

    /// <summary>Returns the dot to the pool.</summary>
    public void Release()
    {
        UIRedDotManager.Instance.RecycleDot(redDot);
        redDot = null;
    }
}
