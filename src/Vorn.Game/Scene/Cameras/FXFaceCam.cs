using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Keeps an effect's forward axis pointing at the main camera.</summary>
public sealed class FXFaceCam : Component
{
    Transform? mainCamTrans;

    /// <summary>Turns about the vertical axis only.</summary>
    [Saved] public bool lockY { get; set; }

    protected override void OnCreated() => mainCamTrans = CamManager.Instance.MainCam?.Transform;

    protected override void OnUpdate()
    {
        if (mainCamTrans == null || !mainCamTrans.Object.Exists()) return;
        var target = mainCamTrans.Position;
        Transform.LookAt(lockY ? target with { Y = Transform.Position.Y } : target);
    }
}
