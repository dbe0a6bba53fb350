using System.Numerics;
using Vorn.Engine;
using Vorn.Scene;

namespace Vorn.Core;

/// <summary>
/// Renders the current scene's map into a texture that a raw image shows: either the small map, which follows the player, or
/// the big map, which the scripts place and pan. Each has an orthographic camera; <see cref="MapPainter"/> draws for both.
/// </summary>
public sealed class MapRenderManager
{
    /// <summary>The part of the big map in which the interface may show a point.</summary>
    static readonly Vector2 shownMin = new(0.05f, 0.05f), shownMax = new(0.9f, 0.98f);

    readonly MapPainter painter = new();
    MapVO mapVO;
    MapSizeVO mapSizeVO;
    Camera? fullMapCam, smallMapCam;
    EMapState currentMapState;
    bool hasSetMapVo, hasSetRenTex, isRendering;

    /// <summary>The map's yaw in degrees, by which upright markers are turned.</summary>
    float camRotateAngle;

    int renTexWidth, renTexHeight;

    public enum EMapState : byte
    {
        None,
        SmallMap,
        BigMap,
    }

    public static MapRenderManager Instance => Shared.Of<MapRenderManager>();

    /// <summary>Null while no map is rendered.</summary>
    public RenderTexture? MapRenderTexture { get; private set; }

    static Actor? Player => ActorManager.Instance.Player;

    /// <summary>The map is not rendered again until the new scene's record has arrived.</summary>
    public void EnterScene() => hasSetMapVo = false;

    /// <summary>Ignores the record of a scene without a map.</summary>
    public void SetMapVO(MapVO mapVO)
    {
        if (mapVO.mapCamPos.Near(Vector3.Zero)) return;
        this.mapVO = mapVO;
        painter.Load(mapVO);
        hasSetMapVo = true;
    }

    public void SetMapSizeVO(MapSizeVO mapSizeVO)
    {
        this.mapSizeVO = mapSizeVO;
        if (currentMapState == EMapState.SmallMap) UpdateCamForSmallMap();
        else if (currentMapState == EMapState.BigMap) UpdateCamForBigMap();
        NotificationManager.Instance.PostCommand(NoticeCommand.SetMapSizeVO);
    }

    public void CreateFullMapCam()
    {
        fullMapCam = SetUp(fullMapCam, "fullmapCam", mapVO.mapCamSize);
        fullMapCam.Transform.Position = mapVO.mapCamPos;
    }

    public void CreateSmallMapCam() => smallMapCam = SetUp(smallMapCam, "smallmapCam", Config.smallMapSize);

    public void StartRender() => isRendering = true;

    /// <summary>Called every frame by the raw image. The texture gets half the given size.</summary>
    public void ChangeState(EMapState inputMapState, int width, int height)
    {
        hasSetRenTex = false;
        currentMapState = inputMapState;
        renTexWidth = width >> 1;
        renTexHeight = height >> 1;
        // Scripts can only create the big map's camera.
        if (inputMapState == EMapState.SmallMap && smallMapCam == null && hasSetMapVo) CreateSmallMapCam();
        UpdateMapCam();
    }

    public void UpdateMapCam()
    {
        if (!isRendering || !hasSetMapVo || hasSetRenTex || mapVO.mapCamSize == 0) return;
        if (renTexWidth <= 0 || renTexHeight <= 0 || GetCurrentActiveCam() == null) return;
        PreRender();
        if (currentMapState == EMapState.SmallMap) UpdateCamForSmallMap();
    }

    public void PreRender()
    {
        if (MapRenderTexture is { } old && (old.Width != renTexWidth || old.Height != renTexHeight)) ReleaseTexture();
        MapRenderTexture ??= RenderTextureManager.Instance.GetTemporary(renTexWidth, renTexHeight, 24);
        Target(smallMapCam, currentMapState == EMapState.SmallMap ? MapRenderTexture : null);
        Target(fullMapCam, currentMapState == EMapState.BigMap ? MapRenderTexture : null);
        hasSetRenTex = true;
    }

    public Camera? GetCurrentActiveCam() => currentMapState switch
    {
        EMapState.SmallMap => smallMapCam,
        EMapState.BigMap => fullMapCam,
        _ => null,
    };

    public void EndRender()
    {
        isRendering = false;
        ReleaseTexture();
        Target(smallMapCam, null);
        Target(fullMapCam, null);
    }

    /// <summary>Destroys the cameras; the meshes and materials stay.</summary>
    public void Destroy()
    {
        EndRender();
        smallMapCam?.Object.Destroy();
        fullMapCam?.Object.Destroy();
        smallMapCam = fullMapCam = null;
    }

    /// <summary>Fits the big map to the dungeon's bounds.</summary>
    public void UpdateCamForBigMap()
    {
        if (fullMapCam == null || CamManager.Instance.MainCam == null || Player == null) return;
        LookDown(fullMapCam, (mapSizeVO.minVector + mapSizeVO.maxVector) / 2, mapSizeVO.angle, ConstTable.BigMapSize());
    }

    /// <summary>Centres the small map on the player, with the main camera's heading at the top.</summary>
    public void UpdateCamForSmallMap()
    {
        if (smallMapCam == null || CamManager.Instance.MainCam is not { } main || Player is not { } player) return;
        var heading = Rotation.Look(main.Transform.Forward.Horizontal()).ToEuler().Y;
        LookDown(smallMapCam, player.Pos, heading, Config.smallMapSize);
    }

    public Vector3 GetBigMapCameraPosition() => fullMapCam?.Transform.Position ?? Vector3.Zero;

    public void SetBigMapCameraPosition(Vector3 pos) => fullMapCam?.Transform.Position = pos;

    public void SetBigMapCameraRotation(Vector3 euler) => fullMapCam?.Transform.Euler = euler;

    public void SetBigMapCameraSize(float size) => fullMapCam?.HalfHeight = size;

    public void SetBigMapCameraFarClipPlane(float distance) => fullMapCam?.Far = distance;

    /// <summary>Pans the big map with a finger, within the dungeon's bounds.</summary>
    public void SetBigMapCameraPosOffect(Vector2 offset) // sic
    {
        if (offset.Near(Vector2.Zero) || fullMapCam is not { Transform: var camera }) return;
        var step = offset - (offset / Config.bigMapOffectScale);
        var position = camera.Position - (step.X * camera.Right) - (step.Y * camera.Up);
        MoveOver(fullMapCam, Vector3.Min(Vector3.Max(position, mapSizeVO.minVector), mapSizeVO.maxVector));
    }

    public void SetMapCameraPosByNodeID(int nodeID) =>
        MoveOver(GetCurrentActiveCam(), DupDataManager.Instance.GetPosByID(nodeID));

    /// <summary>Switches to the big map, centred on the player.</summary>
    public void InitMapCameraPos()
    {
        currentMapState = EMapState.BigMap;
        if (Player is { } player) MoveOver(fullMapCam, player.Pos);
    }

    /// <returns>The viewport position on the big map, or zero if the point is not to be shown.</returns>
    public Vector2 GetPercentInBigMapByWorldPos(Vector3 pos)
    {
        if (pos.Near(Vector3.Zero) || fullMapCam == null) return Vector2.Zero;
        var point = fullMapCam.WorldToViewport(pos).Xy();
        return Vector2.Clamp(point, shownMin, shownMax).Equals(point) ? point : Vector2.Zero;
    }

    /// <inheritdoc cref="GetPercentInBigMapByWorldPos"/>
    public Vector2 GetPercentInBigMapByNodeID(int nodeID) =>
        GetPercentInBigMapByWorldPos(DupDataManager.Instance.GetPosByID(nodeID));

    /// <summary>Travels to a viewport position of the big map. Nothing happens off the navigation mesh.</summary>
    public void SetNavPercent(Vector2 percent, BaseDelegate<bool>? callback)
    {
        if (Player is not { Trans: { } player } || fullMapCam == null) return;
        var above = fullMapCam.ViewportToWorld(new Vector3(percent, 0)) with { Y = player.Position.Y + 20 };
        JumpPointManager.Instance.AddNavigationPos(NavmeshManager.Instance.RayCastHitNavmesh(above), callback);
    }

    public void Update()
    {
        if (!isRendering || GetCurrentActiveCam() is not { Enabled: true } camera) return;
        painter.Draw(camera, currentMapState == EMapState.BigMap, camRotateAngle);
    }

    /// <summary>A camera without a texture is disabled: it would draw to the screen.</summary>
    static void Target(Camera? camera, RenderTexture? texture)
    {
        if (camera != null)
        {
            camera.Target = texture;
            camera.Enabled = texture != null;
        }
    }

    static void MoveOver(Camera? camera, Vector3 point) =>
        camera?.Transform.Position = point with { Y = camera.Transform.Position.Y };

    Camera SetUp(Camera? camera, string name, float size)
    {
        camera ??= App.Current.World.Create(name).Add<Camera>();
        Target(camera, camera.Target);
        camera.Depth = -10;
        camera.Layers = Layers.Map;
        camera.EventLayers = Layers.None;
        camera.Clear = CameraClear.Color;
        camera.Background = Color.Clear;
        camera.Orthographic = true;
        camera.HalfHeight = size;
        camera.Far = mapVO.mapCamFarClipPlane;
        camera.Transform.Euler = mapVO.mapCamRotation;
        return camera;
    }

    void LookDown(Camera camera, Vector3 centre, float yaw, float size)
    {
        camRotateAngle = yaw;
        camera.Transform.Position = centre with { Y = mapVO.mapCamPos.Y };
        camera.Transform.Euler = new Vector3(90, yaw, 0);
        // The camera may have been created for an earlier scene.
        camera.HalfHeight = size;
        camera.Far = mapVO.mapCamFarClipPlane;
    }

    void ReleaseTexture()
    {
        if (MapRenderTexture is { } texture) RenderTextureManager.Instance.ReleaseTemporary(texture);
        MapRenderTexture = null;
    }
}
