using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Carries the main camera while its object is active.</summary>
public sealed class StoryCamNode : Component
{
    /// <summary>Vertical, in degrees.</summary>
    [Saved] public float fieldOfView;

    StoryCamDealer? camDealer;

    protected override void OnEnabled() => (camDealer ??= new()).DealCamEnable(this, true);

    protected override void OnDisabled() => camDealer?.DealCamEnable(this, false);
}

public sealed class StoryCamDealer : BaseStoryDealer
{
    /// <summary>A wedding story moves the cameras of the couple only.</summary>
    static bool IsWeddingGuest =>
        StoryManager.Instance.StoryActorInfo is { } couple
        && (ActorManager.Instance.Player?.ActData.PlayerID is not { } id || (id != couple.playerId1 && id != couple.playerId2));

    public void DealCamEnable(StoryCamNode node, bool isEnable)
    {
        if (isEnable && !IsWeddingGuest) ChangeStoryCamera(node);
        else ChangeMainCamera();
    }

    public void ChangeStoryCamera(StoryCamNode node)
    {
        CamManager.Instance.ChangeCamMode(ECamType.Story);
        if (CamManager.Instance.MainCam is not { } camera) return;
        camera.AttachTo(node.Transform, node.fieldOfView);
        camera.Transform.LocalScale = Vector3.One;
    }

    public void ChangeMainCamera()
    {
        CamManager.Instance.MainCam?.Transform.SetParent(null);
        CamManager.Instance.ChangeCamMode(ECamType.Follow);
    }

    public override void OnDestroy() => ChangeMainCamera();
}
