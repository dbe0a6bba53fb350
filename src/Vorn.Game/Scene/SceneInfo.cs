using System.Numerics;
using Vorn.Engine;

namespace Vorn.Scene;

/// <summary>The fog of a scene and the light that follows the player in it.</summary>
public sealed class SceneInfo : Asset
{
    public Color fogColor;
    public float fogStartDistance, fogDamping;
    public Color followColor;
    public float followEndDistance, followDamping;
    public Vector3 lightCorrection;
    public float lowTexIntensity;
}
