using System.Numerics;

namespace Vorn.UI;

/// <summary>How a panel as a whole is shown.</summary>
public sealed class UIPanelData
{
    public Vector3 position { get; set; }

    public Vector3 scale { get; set; } = Vector3.One;

    public float alpha { get; set; } = 1;
}
