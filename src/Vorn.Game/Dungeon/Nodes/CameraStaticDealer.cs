/*
 * Hands the first camera record to CamManager once per Init: Init clears isPrepared, the first
 * Prepare that finds a record sets it, and later calls return early.
 */
namespace Vorn.Core;

/// <summary>Passes the map's first static-camera node to the configured static mode.</summary>
public sealed class CameraStaticDealer : AbstractDupInfoDealer
{
    CameraStaticVO[]? camVOArray;
    bool isPrepared;

    public override void Init(CopyVOData copyVOData)
    {
        camVOArray = copyVOData.CameraStaticVOArray;
        isPrepared = false;
    }

    /// <inheritdoc cref="CameraDealer.Prepare"/>
    public override void Prepare()
    {
        // A null or empty array fails the pattern as well, and leaves isPrepared false.
        if (isPrepared || camVOArray is not [var node, ..]) return;
        isPrepared = true;
        CamManager.Instance.UpdateCamData(ECamType.StaticConfig, new CamPosData(node.fieldOfView, node.pos, node.angle));
    }

    /// <summary>
    /// Resets the camera data even if Prepare had no record to pass on.
    /// </summary>
    public override void Destroy() => CamManager.Instance.UpdateCamData(ECamType.None, CamPosData.NULL);

    public override ETriggerType GetNodeTypeByID(int id) =>
        FirstNode(camVOArray, id, static node => node.id) is null ? ETriggerType.None : ETriggerType.CamStatic;
}
