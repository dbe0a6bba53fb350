using Vorn.Engine;

namespace Vorn.Core;

/// <summary>One running camera shake.</summary>
public struct CamShakeData
{
    /// <summary>Game time in seconds.</summary>
    public float startTime;

    /// <summary>Stored only.</summary>
    public int belongskillID;

    /// <summary>The offset along each axis, by seconds since <see cref="startTime"/>.</summary>
    public AnimationCurve? xCurve, yCurve, zCurve;

    /// <summary>True if the curves are along the camera's axes instead of the world's.</summary>
    public bool localByCamera;

    /// <summary>Multiplies the curves.</summary>
    public float strongValue;

    /// <summary>The duration in seconds.</summary>
    public float lastTime;
}
