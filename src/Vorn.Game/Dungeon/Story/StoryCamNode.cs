/*
 * Lends the main camera to a story node: enabling switches to story mode and parents the camera to
 * the node, and disabling detaches it and calls ReturnToMap.
 */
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
        // During a wedding, a missing player counts as a guest, whose camera stays put. Disabling
        // checks the camera itself, because a node enabled later may already hold it.
        if (isEnable && !IsWeddingGuest) ChangeStoryCamera(node);
        else if (!isEnable && HoldsCamera(node)) ChangeMainCamera();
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
        // Unparented first, or the camera would remain under a node that StoryInstance destroys
        // with its copy.
        CamManager.Instance.MainCam?.Transform.SetParent(null);
        CamManager.Instance.ReturnToMap();
    }

    public override void OnDestroy() => ChangeMainCamera();

    /// <summary>False if another node, or the login's marker, has taken the camera since.</summary>
    static bool HoldsCamera(StoryCamNode node)
    {
        var cameras = CamManager.Instance;
        if (cameras.GetCurrentCamType() != ECamType.Story) return false;
        // A missing camera or parent also counts as held, so that the story mode set by
        // ChangeStoryCamera is still given up on disable.
        return cameras.MainCam?.Transform.Parent is not { } parent || parent == node.Transform;
    }
}
