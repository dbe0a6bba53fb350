namespace Vorn.Core;

/// <summary>Passes the map's first follow-camera node to the camera modes.</summary>
public sealed class CameraDealer : AbstractDupInfoDealer
{
    /// <summary>The map with a fixed camera, whose position is defined in the constant table.</summary>
    internal const int FixedCameraDupId = 4105;

    CameraVO[]? camVOArray;
    bool isPrepared;

    public override void Init(CopyVOData copyVOData)
    {
        camVOArray = copyVOData.camVOArray;
        isPrepared = false;
    }

    /// <summary>A reconnect prepares the map again, but the modes still have the data, and a story may have the camera.</summary>
    public override void Prepare()
    {
        if (isPrepared || camVOArray is not [var node, ..]) return;
        isPrepared = true;
        var cameras = CamManager.Instance;
        var data = new CamPosData(node.fieldOfView, node.offsetPos, node.angle);
        if (LevelManager.Instance.IsRobotDuel)
        {
            cameras.UpdateCamData(ECamType.Static, data);
        }
        else if (LevelManager.Instance.CurrentDupID == FixedCameraDupId)
        {
            data.offset = ConstTable.Get3v3Potision();
            data.angle = ConstTable.Get3v3Rotision();
            cameras.UpdateCamData(ECamType.StaticConfig, data);
        }
        else
        {
            cameras.UpdateCamData(ECamType.Follow, data);
            cameras.UpdateCamData(ECamType.RideFollow, data);
            cameras.UpdateCamData(ECamType.MorpFollow, data);
        }
    }

    public override void Destroy() => CamManager.Instance.UpdateCamData(ECamType.None, CamPosData.NULL);

    public override ETriggerType GetNodeTypeByID(int id) =>
        FirstNode(camVOArray, id, static node => node.id) is null ? ETriggerType.None : ETriggerType.CamFollow;
}
