using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Follows a player who is larger than usual: starts at the map's field of view and opens it gradually.</summary>
public abstract class WideningFollowCam : AbstractFollowCam
{
    readonly Func<float, float> widen;
    float maxFieldView;

    /// <param name="widen">Returns the widest field of view, given the map's.</param>
    private protected WideningFollowCam(ECamType camType, Func<float, float> widen) : base(camType) => this.widen = widen;

    private protected override Vector3 LookOffset => new(0, 0.5f, 0);

    private protected override void OnPlaced(Camera camera)
    {
        camera.FieldOfView = MapFieldOfView;
        maxFieldView = widen(MapFieldOfView);
    }

    private protected override float NextFieldOfView(float current) =>
        current < maxFieldView ? current + FieldOfViewStep : current;
}

/// <summary>Follows the player on a mount.</summary>
public sealed class RideFollowCam() : WideningFollowCam(ECamType.RideFollow, ConstTable.GetRideCamValue);

/// <summary>Follows the transformed player.</summary>
public sealed class MorpFollowCam() : WideningFollowCam(ECamType.MorpFollow, ConstTable.GetMorphCamValue); // sic
