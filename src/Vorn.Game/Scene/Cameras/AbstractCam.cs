using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// A way of moving the main camera. <see cref="CamManager"/> keeps one object of each mode for the whole run, so a mode still
/// has its data when it becomes active again. A mode overrides only the steps in which it has something to do.
/// </summary>
public abstract class AbstractCam(ECamType camType)
{
    private protected CamPosData camPosData;
    private protected Vector3 shakeOffsetPos;

    public ECamType camType { get; } = camType;

    protected Camera? mainCam { get; private set; }

    private protected bool IsCamPosNull => camPosData.fieldOfView == 0;

    // Not cached: the player's actor can be replaced while the mode stays active.
    private protected static Actor? targetActor => ActorManager.Instance.Player;

    public virtual void UploadData(CamPosData cpd)
    {
        camPosData = cpd;
        Restart();
    }

    /// <summary>Takes the camera, detaching it from a story or login marker.</summary>
    public virtual void StartState(Camera? cam)
    {
        mainCam = cam;
        cam?.Transform.SetParent(null);
        Restart();
    }

    public virtual void EndState() { }

    public virtual void Update() { }

    public virtual void LateUpdate() { }

    /// <summary>Passes this frame's shake offset in world units, just before <see cref="LateUpdate"/>.</summary>
    public virtual void ApplyOffset(Vector3 offsetPos) => shakeOffsetPos = offsetPos;

    /// <param name="delta">Negative to zoom in.</param>
    public virtual void DealZoomValue(float delta) { }

    /// <summary>Passes the current map's field of view, which replaces that of the uploaded data.</summary>
    public virtual void UpdateFieldOfView(float fieldOfView) => camPosData.fieldOfView = fieldOfView;

    /// <summary>Moves the camera to the mode's start position. Called when the mode starts and when it gets new data.</summary>
    private protected virtual void Restart() { }

    /// <summary>Moves and turns the camera, unless the data is empty or there is no camera or origin.</summary>
    /// <returns>The camera, if it was placed.</returns>
    private protected Camera? Place(Vector3? origin)
    {
        if (IsCamPosNull || origin is null || !mainCam.Exists()) return null;
        mainCam.Transform.Position = origin.Value + camPosData.offset;
        mainCam.Transform.Euler = camPosData.angle;
        return mainCam;
    }
}
