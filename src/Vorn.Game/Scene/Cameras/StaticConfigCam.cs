using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Placed once at a configured world position. Shakes never move it.</summary>
public sealed class StaticConfigCam() : AbstractCam(ECamType.StaticConfig)
{
    CamPosData camPosData;

    public override void UploadData(CamPosData cpd)
    {
        camPosData = cpd;
        PlaceInWorld();
    }

    public override void StartState(Camera? cam)
    {
        base.StartState(cam);
        PlaceInWorld();
    }

    public override void UpdateFieldOfView(float fieldOfView) => camPosData.fieldOfView = fieldOfView;

    void PlaceInWorld() => Place(camPosData, Vector3.Zero)?.FieldOfView = camPosData.fieldOfView;
}
