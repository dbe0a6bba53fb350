using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Plays a short pop of a flat object's scale. The owner calls <see cref="Update"/> once per frame.</summary>
public sealed class ScaleDealer(SceneObject go)
{
    /// <summary>The duration of the pop in seconds.</summary>
    const float firstTime = 0.1f;

    const float minScale = 0.7f, maxScale = 1.075f;

    Vector3 orgScale = go.Transform.LocalScale;

    /// <summary>Game time; 0 while idle.</summary>
    float startTime;

    public bool IsRunning => startTime != 0;

    /// <summary>Sets the scale that the pop is relative to and ends at.</summary>
    public void SetTargetScale(Vector3 scale) => orgScale = scale;

    public void StartScale() => startTime = go.App.Clock.Time;

    public void Update()
    {
        if (!IsRunning) return;
        var elapsed = go.App.Clock.Time - startTime;
        if (elapsed >= firstTime)
        {
            OnTweenEnd();
            return;
        }
        var scale = orgScale.X * Vectors.Lerp(minScale, maxScale, elapsed / firstTime);
        go.Transform.LocalScale = new Vector3(scale, scale, 1);
    }

    /// <summary>Ends the pop; the next one is relative to a scale of 1.</summary>
    public void Reset()
    {
        OnTweenEnd();
        orgScale = Vector3.One;
    }

    void OnTweenEnd()
    {
        go.Transform.LocalScale = orgScale;
        startTime = 0;
    }
}
