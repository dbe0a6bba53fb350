using System.Collections.Immutable;
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>
/// Turns a tap on the scene into a double tap, a tap on an actor or a tap on the ground, and forwards the pinch zoom. Taps arrive
/// through the stick's message; the touch area of this class serves only while there is no stick.
/// </summary>
public sealed class ScreenCastRay : Component
{
    const string screenTriggerID = "Touch3DScene";

    /// <summary>Seconds of game time.</summary>
    const float doubleClickMaxTime = 0.3f;

    /// <summary>In metres: the farthest ground that a tap reaches, and the spacing of the probes for walkable ground.</summary>
    const float MaxTapDistance = 100, ProbeStep = 2;

    /// <summary>Where actors overlap on the screen, an earlier kind wins even against a nearer actor.</summary>
    static readonly ImmutableArray<EActorType> PickOrder =
        [EActorType.Monster, EActorType.OnLinePlayer, EActorType.Npc, EActorType.Collection, EActorType.Stone];

    readonly BusHandlers busHandlers;
    ClickGroundRecord lastGroundPosClick;

    /// <summary>In pixels.</summary>
    float doubleClickMaxDis;

    public ScreenCastRay() => busHandlers = new BusHandlers { Messages = [(ENotificationInfo.JoyStickClick, OnJoyStickCkick)] };

    static PlayerIToAController Controller => PlayerIToAController.Instance;

    public void Init()
    {
        doubleClickMaxDis = App.Screen.Height * 0.1f;
        busHandlers.Register();
    }

    public void ChangeState(bool active)
    {
        if (active) Enable();
        else Disable();
    }

    public void Enable()
    {
        // Entering a scene twice must not register twice.
        Disable();
        var area = new UITriggerAera { IsActive = true, OnRelease = OnRelease };
        area.SetFullScreenAera(screenTriggerID, UISelectionDepth.DEPTH_SCREEN_TO_SCENE_RAY);
        InputManager.Instance.RegistUITrigger(area);
        InputManager.Instance.RegistZoomEvent(OnZoom);
    }

    public void Disable()
    {
        InputManager.Instance.RemoveUITrigger(screenTriggerID);
        InputManager.Instance.RemoveZoomEvent(OnZoom);
    }

    public void OnRelease(string id, Vector2 pos)
    {
        if (id == screenTriggerID) DealClickScreenEvent(pos);
    }

    public void OnJoyStickCkick(int messageID, object? content) // sic
    {
        if (content is Vector2 pos) DealClickScreenEvent(pos);
    }

    public void OnZoom(float deltaValue) => Controller.Zoom(deltaValue);

    public void DealClickScreenEvent(Vector2 pos)
    {
        if (IsDoubleClick(pos))
        {
            Controller.DoubleClickGround(FindPointOnGround(pos));
            lastGroundPosClick = default;
            return;
        }
        if (Pick(pos) is { } actor) Controller.SelectActor(actor);
        else Controller.ClickGround(FindPointOnGround(pos));
        lastGroundPosClick = new ClickGroundRecord(App.Clock.Time, pos);
    }

    public bool IsDoubleClick(Vector2 pos) => !lastGroundPosClick.IsNull
        && App.Clock.Time - lastGroundPosClick.time is > 0 and <= doubleClickMaxTime
        && Vector2.Distance(lastGroundPosClick.screenPos, pos) <= doubleClickMaxDis;

    /// <summary>Returns the selectable actor of this kind under the point that is nearest to the camera.</summary>
    public Actor? FindIfClickActor(EActorType actorType, Vector2 pos)
    {
        Actor? nearest = null;
        var nearestDepth = float.MaxValue;
        foreach (var actor in ActorManager.Instance.GetActorsByType(actorType))
        {
            if (actor.IsUnderPlayControl || !actor.CanBeClickSelected()) continue;
            if (IsActorSelect(actor, pos) is > 0 and var depth && depth < nearestDepth)
            {
                nearest = actor;
                nearestDepth = depth;
            }
        }
        return nearest;
    }

    /// <summary>Tests the point against the actor's box on the screen.</summary>
    /// <returns>The actor's distance from the camera, or -1 for a miss.</returns>
    public float IsActorSelect(Actor act, Vector2 inputPoint)
    {
        if (act.Trans is not { } model || CamManager.Instance.MainCam is not { } camera) return -1;
        // Through the viewport, because the main camera may render to a texture that is smaller than the screen.
        var toPixels = new Vector3(App.Screen.Width, App.Screen.Height, 1);
        var foot = camera.WorldToViewport(act.Pos) * toPixels;
        var head = camera.WorldToViewport(act.Pos + (model.Up * act.ActData.Height)) * toPixels;
        // A point behind the camera projects to the opposite side, which would stretch the box over the whole screen.
        if (foot.Z <= 0 || head.Z <= 0) return -1;
        var radius = act.ActData.Radius * (head.Y - foot.Y) / act.ActData.Height;
        var isHit = inputPoint.Y >= foot.Y && inputPoint.Y <= head.Y
            && inputPoint.X >= Math.Min(foot.X, head.X) - radius && inputPoint.X <= Math.Max(foot.X, head.X) + radius;
        return isHit ? foot.Z : -1;
    }

    /// <summary>Returns the walkable point under the screen point, taking the ground as level with the player; or zero.</summary>
    public Vector3 FindPointOnGround(Vector2 pos)
    {
        if (ActorManager.Instance.Player is not { } player || CamManager.Instance.MainCam is not { } camera) return Vector3.Zero;
        var eye = camera.Transform.Position;
        var direction = camera.ViewportToWorld(new Vector3(pos.X / App.Screen.Width, pos.Y / App.Screen.Height, 1)) - eye;
        var reach = (player.Pos.Y - eye.Y) / direction.Y;
        var hitsGround = reach > 0 && float.IsFinite(reach);
        return hitsGround ? LastWalkablePoint(player.Pos, eye + (direction * reach)) : Vector3.Zero;
    }

    protected override void OnDestroyed()
    {
        Disable();
        busHandlers.Remove();
    }

    /// <summary>Probes from the goal back to the start, so that a tap on a lake or a mountain leads to its edge.</summary>
    static Vector3 LastWalkablePoint(Vector3 start, Vector3 goal)
    {
        var direction = (goal - start).Normalized();
        for (var distance = Math.Min(Vector3.Distance(start, goal), MaxTapDistance); distance >= 0; distance -= ProbeStep)
        {
            if (NavmeshManager.Instance.FindNearestOrNull(start + (direction * distance)) is { } point) return point;
        }
        return Vector3.Zero;
    }

    Actor? Pick(Vector2 pos)
    {
        foreach (var kind in PickOrder)
        {
            if (FindIfClickActor(kind, pos) is { } actor) return actor;
        }
        return null;
    }

    public readonly record struct ClickGroundRecord(float time, Vector2 screenPos)
    {
        public bool IsNull => time == 0 && screenPos.Equals(Vector2.Zero);
    }
}
