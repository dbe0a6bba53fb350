using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Owns the HUD canvas and drives what is drawn over the scene: overheads, numbers, bars and texts.</summary>
public sealed class HUDManager
{
    /// <summary>Overheads are kept up to a tenth of the screen height outside the screen.</summary>
    internal const float OverheadScreenMargin = 1.1f;

    const float PlaneDistance = 100;

    /// <summary>Far outside the screen, where nothing is drawn.</summary>
    const float OffScreen = 50_000;

    readonly BusHandlers busHandlers;
    SceneObject? hudRoot;

    // True from entering a map until a full-screen panel covers the scene or the UI is reset.
    bool isRunning;

    public HUDManager() => busHandlers = new BusHandlers
    {
        Commands = [(NoticeCommand.FULL_SCREEN_UI_OPEN, cbCommand), (NoticeCommand.FULL_SCREEN_UI_ClOSE, cbCommand)],
    };

    public static HUDManager Instance => Shared.Of<HUDManager>();

    /// <summary>Created on first use.</summary>
    public SceneObject HUDRoot => hudRoot.Exists() ? hudRoot : hudRoot = CreateRoot();

    /// <summary>Null until <see cref="HUDRoot"/> is first used.</summary>
    public Canvas? HUDCanvas { get; private set; }

    /// <summary>
    /// Returns screen pixels in x and y and the distance from the camera in z; zero if a camera is missing. The projection would
    /// mirror a point behind the camera into the picture, so such a point gets a position far outside the screen.
    /// </summary>
    public static Vector3 ChangeWorldPosToScreenPos(Vector3 worldPos)
    {
        if (CamManager.Instance is not { MainCam: { } scene, UICam: { } ui }) return Vector3.Zero;
        var pixel = ui.ViewportToScreen(scene.WorldToViewport(worldPos));
        return pixel.Z > 0 ? pixel : new Vector3(OffScreen, OffScreen, pixel.Z);
    }

    public void Init()
    {
        OverHeadManager.Instance.Init();
        FlynumManager.Instance.Init();
        BloodUIManager.Instance.Init();
        ScreenTextManager.Instance.Init();
        WarningTextManager.Instance.Init();
        ItemAddManager.Instance.Init();
        AttriShowTextManager.Instance.Init();
        InfoCollectionManager.Instance.Init();
        busHandlers.Register();
    }

    public void Update()
    {
        WarningTextManager.Instance.Update();
        AttriShowTextManager.Instance.Update();
        ItemAddManager.Instance.Update();
        if (!isRunning) return;
        OverHeadManager.Instance.Update();
        FlynumManager.Instance.Update();
        BloodUIManager.Instance.Update();
        ScreenTextManager.Instance.Update();
    }

    /// <summary>Called on entering a map, before its actors are created.</summary>
    public void OnEnter()
    {
        isRunning = true;
        OverHeadManager.Instance.OnEnter();
        FlynumManager.Instance.OnEnter();
        BloodUIManager.Instance.OnEnter();
        ScreenTextManager.Instance.OnEnter();
        WarningTextManager.Instance.OnEnter();
        ItemAddManager.Instance.OnEnter();
        AttriShowTextManager.Instance.OnEnter();
    }

    public void OnExit()
    {
        OverHeadManager.Instance.OnExit();
        BloodUIManager.Instance.OnExit();
        ScreenTextManager.Instance.OnExit();
        WarningTextManager.Instance.OnExit();
        ItemAddManager.Instance.OnExit();
        AttriShowTextManager.Instance.OnExit();
        FlynumManager.Instance.OnExit();
        isRunning = false;
    }

    public void Reset()
    {
        FlynumManager.Instance.Reset();
        OverHeadManager.Instance.Reset();
        BloodUIManager.Instance.Reset();
        ScreenTextManager.Instance.Reset();
        WarningTextManager.Instance.Reset();
        ItemAddManager.Instance.Reset();
        AttriShowTextManager.Instance.Reset();
        isRunning = false;
    }

    /// <summary>The instance stays and can be initialized again.</summary>
    public void Destroy()
    {
        OverHeadManager.Instance.OnDestroy();
        FlynumManager.Instance.OnDestroy();
        BloodUIManager.Instance.OnDestroy();
        ScreenTextManager.Instance.OnDestroy();
        WarningTextManager.Instance.OnDestroy();
        ItemAddManager.Instance.OnDestroy();
        AttriShowTextManager.Instance.OnDestroy();
        busHandlers.Remove();
        hudRoot = null;
        HUDCanvas = null;
    }

    /// <summary>Hides the canvas while a full-screen panel is open.</summary>
    public void cbCommand(string command)
    {
        if (!HUDCanvas.Exists()) return;
        if (command == NoticeCommand.FULL_SCREEN_UI_OPEN) HUDCanvas.Enabled = false;
        else if (command == NoticeCommand.FULL_SCREEN_UI_ClOSE) HUDCanvas.Enabled = true;
    }

    public void DoWhenFullScreenUIOpen()
    {
        FlynumManager.Instance.OnExit();
        isRunning = false;
    }

    public void DoWhenFullScreenUIClose()
    {
        FlynumManager.Instance.OnEnter();
        isRunning = true;
    }

    public void ShowHUDName(Actor actor, EHUDType hudType) => OverHeadManager.Instance.ShowHUDName(actor, hudType);

    /// <summary>Makes the actor's overhead read the actor's data again.</summary>
    public void ResetShowHUDName(Actor actor) => OverHeadManager.Instance.ResetShowHUDName(actor);

    public void HideHUDName(Actor actor) => OverHeadManager.Instance.HideHUDName(actor);

    /// <summary>Destroys the overheads of all actors. None is shown until the next <see cref="OnEnter"/>.</summary>
    public void DestoryHUDName() => OverHeadManager.Instance.OnDestroy(); // sic

    public bool CanAutoRecycle(Actor act) => !act.IsUnderPlayControl && !act.IsOverHeadInsideScreen(OverheadScreenMargin);

    /// <summary>
    /// Creates the parent node for one kind of panel. It is at the lower left corner, whereas the canvas is at the centre, so
    /// local positions below it are screen pixels.
    /// </summary>
    internal SceneObject CreateLayer(string name)
    {
        var layer = App.Current.World.Create(name, HUDRoot.Transform);
        layer.Layer = Layers.UI;
        layer.Transform.Position = layer.Transform.Position with { X = 0, Y = 0 };
        return layer;
    }

    SceneObject CreateRoot()
    {
        var (root, ui) = (App.Current.World.Create("HUD_ROOT"), UIRoot.Instance);
        HUDCanvas = ui.AddCanvas(root, 0);
        HUDCanvas.PlaneDistance = PlaneDistance;
        ui.AddUIChild(root);
        root.Transform.SiblingIndex = 1;
        return root;
    }
}
