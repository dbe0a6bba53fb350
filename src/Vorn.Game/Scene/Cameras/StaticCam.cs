using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Placed once relative to the player, then held still. Shake offsets accumulate until the shake ends.</summary>
public sealed class StaticCam() : AbstractCam(ECamType.Static)
{
    /// <summary>The position at which the camera is held; zero for none.</summary>
    Vector3 srcCamPos;

    bool IsShaking => !shakeOffsetPos.Near(Vector3.Zero);

    Transform? ShownCamera => App.Current.RenderPipeline.MainCamera != null && mainCam.Exists() ? mainCam.Transform : null;

    public override void UploadData(CamPosData cpd)
    {
        base.UploadData(cpd);
        if (mainCam.Exists()) srcCamPos = mainCam.Transform.Position;
    }

    public override void Update()
    {
        if (!IsShaking && !srcCamPos.Near(Vector3.Zero)) ShownCamera?.Position = srcCamPos;
    }

    public override void LateUpdate()
    {
        if (IsShaking) ShownCamera?.Position += shakeOffsetPos;
    }

    private protected override void Restart() => Place(targetActor?.Pos)?.FieldOfView = camPosData.fieldOfView;
}
