using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Root object of all panels and owner of the UI cameras. Survives scene changes.</summary>
public sealed class UIRoot : Component
{
    /// <summary>Height divided by width of the reference resolution.</summary>
    public const float STANDARD_HEIGHT_WIDTH_RATE = 1.7778f;

    public const float STANDARD_HEIGHT = 1280;

    /// <summary>Distance of the near and far clip planes from the UI plane.</summary>
    const float ClipDistance = 500;

    const int CameraDepth = 10;

    Camera? storyCam;

    public enum ECameraType
    {
        Normal,

        /// <summary>For cutscenes: only canvases on the story camera are visible.</summary>
        Story,

        /// <summary>Rendered by the main camera, so that its image effects also apply to the canvas.</summary>
        Dead,
    }

    [ForScripts]
    public static UIRoot Instance => SharedComponent<UIRoot>.Current ??= App.Current.World.Create("GameRoot_UI").Add<UIRoot>();

    /// <summary>Screen pixels per 720 x 1280 reference pixel.</summary>
    [ForScripts]
    public static float ScaleFactorBaseOn720 => Fit.Factor;

    [ForScripts]
    public static float hdw => STANDARD_HEIGHT_WIDTH_RATE;

    /// <summary>Size of the screen area that the UI uses, in pixels.</summary>
    [ForScripts]
    public static float screenHight // sic
    {
        get => Fit.Height;
        set => Fit = Fit with { Height = value };
    }

    /// <inheritdoc cref="screenHight"/>
    [ForScripts]
    public static float screenWidth
    {
        get => Fit.Width;
        set => Fit = Fit with { Width = value };
    }

    public Transform RootTransform => Transform;

    public Camera UICam { get; private set; } = null!;

    static ScreenFit Fit
    {
        get => Shared.Of<CurrentFit>().Value;
        set => Shared.Of<CurrentFit>().Value = value;
    }

    /// <param name="bannerHeight">Height of the display notch in pixels; 0 if there is none.</param>
    public static void UpdateScaleFactor(int bannerHeight)
    {
        var screen = App.Current.Screen;
        Config.bannerHeight = Math.Max(bannerHeight, 0);
        Config.hasBanner = Config.bannerHeight > 0;
        Config.offsetPercent = (float)Config.bannerHeight / screen.Height;
        Fit = ScreenFit.Of(screen.Width, screen.Height, bannerHeight);
    }

    /// <summary>Parents a panel to the UI root, keeping its world position.</summary>
    [ForScripts]
    public void AddUIChild(SceneObject g)
    {
        g.Layer = Layers.UI;
        g.Transform.SetParent(Transform);
    }

    /// <param name="depth">Sorting order; higher values are drawn on top.</param>
    [ForScripts]
    public Canvas AddCanvas(SceneObject g, int depth)
    {
        var canvas = g.Add<Canvas>();
        canvas.SortingOrder = depth;
        canvas.PlaneDistance = 0;
        canvas.Camera = UICam;
        return canvas;
    }

    /// <param name="canvas">If not null, is switched to the camera of this type.</param>
    public void SetCameraType(ECameraType type, Canvas? canvas)
    {
        if (type == ECameraType.Story) StartStory();
        else if (type == ECameraType.Normal) EndStory();
        if (canvas != null) canvas.Camera = type switch
        {
            ECameraType.Dead => CamManager.Instance.MainCam,
            ECameraType.Story => storyCam,
            _ => UICam,
        };
    }

    protected override void OnCreated()
    {
        Object.KeepAcrossScenes();
        UICam = MakeCamera("UI_Cam");
        CamManager.Instance.UICam = UICam;
    }

    void StartStory()
    {
        storyCam ??= MakeCamera("UI_Story_Cam");
        storyCam.Enabled = true;
        UICam.Enabled = false;
        EffectManager.Instance.SetUsingEffectShow(false);
    }

    void EndStory()
    {
        storyCam?.Object.DestroyNow();
        storyCam = null;
        UICam.Enabled = true;
        EffectManager.Instance.SetUsingEffectShow(true);
    }

    /// <summary>Creates an orthographic camera with one world unit per screen pixel.</summary>
    Camera MakeCamera(string name)
    {
        var camera = App.World.Create(name, Transform).Add<Camera>();
        camera.Transform.Position = new Vector3(App.Screen.Width / 2, App.Screen.Height / 2, 0);
        camera.Orthographic = true;
        camera.HalfHeight = App.Screen.Height / 2;
        camera.Near = -ClipDistance;
        camera.Far = ClipDistance;
        camera.Clear = CameraClear.DepthOnly;
        camera.Depth = CameraDepth;
        camera.Layers = Layers.UI;
        camera.EventLayers = Layers.None;
        return camera;
    }
}
