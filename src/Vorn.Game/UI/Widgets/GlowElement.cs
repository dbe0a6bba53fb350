using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Glow settings. Stored in scenes only; the game ignores them.</summary>
public sealed class GlowElement : Component
{
    [Saved] public GlowVO? glowVO;
    [Saved] public Color color;

    public void SendRequest() { }
}

public sealed class GlowVO
{
    public int GlowType;
    public Color color;
    public Vector3 position, dir;
    public float scale;
}
