using System.Numerics;
using Vorn.Engine;

namespace Vorn.Scene;

/// <summary>A scene's fog settings and the light that follows the player.</summary>
public sealed class SceneInfo : Asset
{
    public Color fogColor;
    public float fogStartDistance, fogDamping;
    public Color followColor;
    public float followEndDistance, followDamping;
    public Vector3 lightCorrection;
    public float lowTexIntensity;
}
