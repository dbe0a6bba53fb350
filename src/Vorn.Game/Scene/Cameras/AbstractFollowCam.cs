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

    public override void UploadData(CamPosData cpd)
    {
        base.UploadData(cpd);
        if (!IsCamPosNull && targetActor != null && mainCam.Exists()) mainCam.FieldOfView = cpd.fieldOfView;
    }

    public override void LateUpdate()
    {
        if (targetActor is { IsEntityCreated: true, Trans: { } model } target) Follow(target.Pos, model.Position);
    }

    public override void DealZoomValue(float delta) => Ratio += delta * ZoomRate;

    /// <summary>Frames an actor, given its logical position and the position of its model.</summary>
    internal void Follow(Vector3 position, Vector3 modelPosition)
    {
        if (!mainCam.Exists()) return;
        var transform = mainCam.Transform;
        transform.Position = position + camPosData.offset - (camPosData.offset * ZoomShrink * (1 - ratio));
        transform.LookAt(modelPosition + LookOffset);
        // Added after the turn, so that a shake shifts the view instead of orbiting the player.
        transform.Position += shakeOffsetPos * ratio;
        if (!IsCamPosNull) mainCam.FieldOfView = NextFieldOfView(mainCam.FieldOfView);
    }

    /// <summary>Called when starting the mode or uploading data has put the camera behind the player.</summary>
    private protected virtual void OnPlaced(Camera camera) { }

    private protected abstract float NextFieldOfView(float current);

    private protected sealed override void Restart()
    {
        ratio = Config.defaultCamDisMulti;
        if (Place(targetActor?.Pos) is { } camera) OnPlaced(camera);
    }
}
