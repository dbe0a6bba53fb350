using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Keeps the camera behind the player. Subclasses choose the look point and animate the field of view.</summary>
public abstract class AbstractFollowCam : AbstractCam
{
    /// <summary>Degrees per frame.</summary>
    private protected const float FieldOfViewStep = 0.3f;

    const float minRatio = 0.5f, ZoomRate = 0.05f;

    /// <summary>How fast zooming in shrinks each axis of the offset: the camera drops faster than it approaches.</summary>
    static readonly Vector3 ZoomShrink = new(1, 1.4f, 0.8f);

    CamPosData camPosData;
    Vector3 shakeOffsetPos;
    float ratio;

    private protected AbstractFollowCam(ECamType camType) : base(camType) { }

    /// <summary>The zoom, from 0.5 (closest) to 1 (the full offset).</summary>
    public float Ratio
    {
        get => ratio;
        set => ratio = Math.Clamp(value, minRatio, 1);
    }

    /// <summary>The point that the camera looks at, relative to the player's model.</summary>
    private protected abstract Vector3 LookOffset { get; }

    private protected float MapFieldOfView => camPosData.fieldOfView;

    // Not cached: the player's actor can be replaced while the mode stays active.
    static Actor? targetActor => ActorManager.Instance.Player;

    public override void UploadData(CamPosData cpd)
    {
        camPosData = cpd;
        if (Restart() is not { } camera) return;
        camera.FieldOfView = cpd.fieldOfView;
        OnPlaced(camera);
    }

    public override void StartState(Camera? cam)
    {
        base.StartState(cam);
        if (Restart() is { } camera) OnPlaced(camera);
    }

    public override void LateUpdate()
    {
        if (targetActor is { IsEntityCreated: true, Trans: { } model } target) Follow(target.Pos, model.Position);
    }

    public override void ApplyOffset(Vector3 offsetPos) => shakeOffsetPos = offsetPos;

    public override void DealZoomValue(float delta) => Ratio += delta * ZoomRate;

    public override void UpdateFieldOfView(float fieldOfView) => camPosData.fieldOfView = fieldOfView;

    /// <summary>Frames an actor, given its logical position and the position of its model.</summary>
    internal void Follow(Vector3 position, Vector3 modelPosition)
    {
        if (!mainCam.Exists()) return;
        var transform = mainCam.Transform;
        transform.Position = position + camPosData.offset - (camPosData.offset * ZoomShrink * (1 - ratio));
        transform.LookAt(modelPosition + LookOffset);
        // Added after the turn, so that a shake shifts the view instead of orbiting the player.
        transform.Position += shakeOffsetPos * ratio;
        if (!IsCamPosNull(camPosData)) mainCam.FieldOfView = NextFieldOfView(mainCam.FieldOfView);
    }

    /// <summary>Called when starting the mode or uploading data has put the camera behind the player.</summary>
    private protected virtual void OnPlaced(Camera camera) { }

    private protected abstract float NextFieldOfView(float current);

    Camera? Restart()
    {
        ratio = Config.defaultCamDisMulti;
        return Place(camPosData, targetActor?.Pos);
    }
}
