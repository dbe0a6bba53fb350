using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Describes how something glows. Scenes carry it; nothing reads it.</summary>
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
