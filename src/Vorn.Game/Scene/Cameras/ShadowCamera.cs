using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The camera that looks along the scene's light to render real-time shadows.</summary>
sealed class ShadowCamera
{
    const float Distance = 10;

    /// <summary>The only shadow level at which actors other than the player cast shadows.</summary>
    const int AllActorsLevel = 4;

    SceneObject? camGO;
    RealtimeShadow? realtimeShadow;

    public void Create()
    {
        if (!camGO.Exists()) camGO = App.Current.World.Create("ShadowCreator");
        camGO.GetOrAdd<Camera>();
        realtimeShadow = camGO.GetOrAdd<RealtimeShadow>();
    }

    /// <param name="coverage">The fraction of the viewer's width at <paramref name="focus"/> that gets shadows.</param>
    public void Aim(Vector3 focus, Vector3 lightDirection, Camera? viewer, float coverage)
    {
        if (!camGO.Exists()) return;
        camGO.Transform.Position = focus - (Distance * lightDirection);
        camGO.Transform.Forward = lightDirection;
        if (viewer == null) return;
        var depth = Vector3.Dot(focus - viewer.Transform.Position, viewer.Transform.Forward);
        var halfHeight = depth * MathF.Tan(float.DegreesToRadians(viewer.FieldOfView) / 2);
        realtimeShadow?.AdjustSize(viewer.Aspect * halfHeight * coverage);
    }

    public void ChangeLevel(int level)
    {
        if (realtimeShadow.Exists()) realtimeShadow.ChangeLevel(isOnlyPlayer: level != AllActorsLevel);
    }
}
