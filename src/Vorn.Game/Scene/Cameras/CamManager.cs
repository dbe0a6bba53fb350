using System.Numerics;
using System.Runtime.CompilerServices;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Owns the main camera: chooses the active mode, and passes the frame's steps, zoom and shakes on to it.</summary>
public sealed class CamManager
{
    const float PlayerShadowCoverage = 0.7f, ReflectionHeight = 2;

    readonly MainCameraEffects main = new();
    readonly CameraShakes shakes = new();
    readonly ShadowCamera shadow = new();
    readonly BusHandlers busHandlers;

    /// <summary>Indexed by <see cref="ECamType"/>; null before <see cref="Init"/>.</summary>
    AbstractCam[]? camArray;

    ECamType currentType = ECamType.None;

    public CamManager() => busHandlers = new BusHandlers
    {
        Commands = [(NoticeCommand.ReliveViewOpen, PlayerDie), (NoticeCommand.ReliveViewClose, PlayerRelive)],
    };

    public static CamManager Instance => Shared.Of<CamManager>();

    public Camera? MainCam => main.Camera;

    public Camera? UICam { get; set; }

    /// <summary>The current map's mode, before the player's state is considered.</summary>
    static ECamType MapMode => LevelManager.Instance switch
    {
        { CurrentDupID: CameraDealer.FixedCameraDupId } or { CurDupType: EdupTypeECont.CamStatic } => ECamType.StaticConfig,
        { IsRobotDuel: true } => ECamType.Static,
        _ => ECamType.Follow,
    };

    AbstractCam? Current => camArray?[(int)currentType];

    public void Init()
    {
        shakes.Clear();
        currentType = ECamType.None;
        camArray =
        [
            new FollowCam(), new DynamicCam(), new DisableCam(), new StoryCam(),
            new StaticCam(), new RideFollowCam(), new MorpFollowCam(), new StaticConfigCam(),
        ];
        MainCam?.DepthTexture = false;
        busHandlers.Register();
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void Upate() // sic
    {
        ChangeCamMode(ApplyPlayerState(currentType));
        Current?.Update();
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void LateUpate() // sic
    {
        if (Current is not { } mode) return;
        var offSetPos = shakes.Advance(App.Current.Clock.Time, MainCam?.Transform.Rotation ?? Quaternion.Identity);
        if (currentType == ECamType.StaticConfig) return;
        mode.ApplyOffset(offSetPos);
        mode.LateUpdate();
    }

    public void Reset() { }

    public void Destroy()
    {
        Shared.Forget<CamManager>();
        busHandlers.Remove();
    }

    public ECamType GetCurrentCamType() => currentType;

    public void ChangeCamMode(ECamType camType)
    {
        if (camArray == null || camType == currentType) return;
        camArray[(int)currentType].EndState();
        camArray[(int)camType].StartState(MainCam);
        currentType = camType;
        UpdateFieldOfView();
    }

    /// <summary>Changes to the mode that the map and the player's state require, such as when a story ends.</summary>
    internal void ReturnToMap() => ChangeCamMode(ApplyPlayerState(MapMode));

    /// <summary>Stops all shakes, activates the mode and gives it new data.</summary>
    public void UpdateCamData(ECamType camType, CamPosData cpd)
    {
        shakes.Clear();
        ChangeCamMode(camType);
        Current?.UploadData(cpd);
        UpdateFieldOfView();
    }

    /// <summary>Passes the current map's field of view to all modes, if its table row has one.</summary>
    public void UpdateFieldOfView()
    {
        if (camArray == null) return;
        var fieldOfView = DupTable.GetFieldOfView(LevelManager.Instance.CurrentDupID);
        if (fieldOfView == 0) return;
        foreach (var mode in camArray) mode.UpdateFieldOfView(fieldOfView);
    }

    /// <inheritdoc cref="AbstractCam.DealZoomValue"/>
    public void DealZoomValue(float delta) => Current?.DealZoomValue(delta);

    public void SendShakeInstance(CamShakeData instance) => shakes.Add(instance);

    public void HideMainCam() => main.Hide();

    public void ShowMainCam() => main.Show();

    /// <summary>Enables bloom if the camera is enabled and the display level allows it.</summary>
    public void UpdateLod() => main.UpdateLod();

    public void SetCameraGray(bool gray) => main.SetGray(gray);

    public void CreateShadowCam() => shadow.Create();

    public void UpdateShadowCamPos()
    {
        if (ActorManager.Instance.Player is not { } player) return;
        shadow.Aim(player.Pos, LightController.Instance.DirectLightDir, MainCam, PlayerShadowCoverage);
    }

    public void UpdateShadowCamPos(Vector3 refPos) => shadow.Aim(refPos, LightController.Instance.DirectLightDir, MainCam, 1);

    public void ChangeShadowLevel(int level) => shadow.ChangeLevel(level);

    public void UpdateShaderData()
    {
        if (ActorManager.Instance.Player is not { } player) return;
        var position = player.Pos + (Vector3.UnitY * ReflectionHeight);
        App.Current.RenderPipeline.Globals.SetVector("_ReflectPos", new Vector4(position, 0));
    }

    /// <summary>Replaces a mode that follows the player by the one for the player's settings, mount and transformation.</summary>
    static ECamType ApplyPlayerState(ECamType mode)
    {
        // The order sets the priority: the dynamic view wins over both others, and a transformation wins over riding.
        mode = Switch(mode, ECamType.Dynamic, GameSetting.GetUseDynamicView());
        mode = Switch(mode, ECamType.RideFollow, GameSetting.GetRideState());
        return Switch(mode, ECamType.MorpFollow, GameSetting.GetMorphState(), alsoFrom: ECamType.RideFollow);
    }

    static ECamType Switch(ECamType from, ECamType to, int setting, ECamType alsoFrom = ECamType.Follow)
    {
        if (setting != 0) return from == ECamType.Follow || from == alsoFrom ? to : from;
        return from == to ? ECamType.Follow : from;
    }

    void PlayerDie(string command) => SetCameraGray(true);

    void PlayerRelive(string command) => SetCameraGray(false);
}
