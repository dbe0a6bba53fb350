using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>What all panels hang below, with the cameras that show them. It stays for the whole run.</summary>
public sealed class UIRoot : Component
{
    /// <summary>Height by width of the screen that panels are made for.</summary>
    public const float STANDARD_HEIGHT_WIDTH_RATE = 1.7778f;

    public const float STANDARD_HEIGHT = 1280;

    /// <summary>How far before and behind the screen's plane things are seen.</summary>
    const float Reach = 500;

    const int CameraDepth = 10;

    Camera? storyCam;

    public enum ECameraType
    {
        Normal,

        /// <summary>While a story plays, only its own panels are seen.</summary>
        Story,

        /// <summary>In the world's picture, and changed with it.</summary>
        Dead,
    }

    [ForScripts]
    public static UIRoot Instance
    {
        get
        {
            var found = Shared.Of<Holder>();
            if (!found.Root.Exists()) found.Root = App.Current.World.Create("GameRoot_UI").Add<UIRoot>();
            return found.Root;
        }
    }

    /// <summary>Screen pixels for one pixel that a panel's description means.</summary>
    [ForScripts]
    public static float ScaleFactorBaseOn720 => Fit.Factor;

    [ForScripts]
    public static float hdw => STANDARD_HEIGHT_WIDTH_RATE;

    /// <summary>Of the part of the screen that the interface uses, in pixels.</summary>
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
        get => Shared.Of<CurrentFit>().Now;
        set => Shared.Of<CurrentFit>().Now = value;
    }

    /// <param name="bannerHeight">Pixels at the top that a camera notch takes; 0 without one.</param>
    public static void UpdateScaleFactor(int bannerHeight)
    {
        var screen = App.Current.Screen;
        Config.bannerHeight = Math.Max(bannerHeight, 0);
        Config.hasBanner = Config.bannerHeight > 0;
        Config.offsetPercent = (float)Config.bannerHeight / screen.Height;
        Fit = ScreenFit.Of(screen.Width, screen.Height, bannerHeight);
    }

    /// <summary>Hangs a panel here; it stays where it is.</summary>
    [ForScripts]
    public void AddUIChild(SceneObject g)
    {
        g.Layer = Layers.UI;
        g.Transform.SetParent(Transform);
    }

    /// <param name="depth">Canvases with higher ones lie on top.</param>
    [ForScripts]
    public Canvas AddCanvas(SceneObject g, int depth)
    {
        var canvas = g.Add<Canvas>();
        (canvas.SortingOrder, canvas.PlaneDistance, canvas.Camera) = (depth, 0, UICam);
        return canvas;
    }

    /// <param name="canvas">Is shown by the camera of this type from now on.</param>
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
        Object.Keep();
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

    /// <summary>Looks at the screen's plane, where one unit is a pixel.</summary>
    Camera MakeCamera(string name)
    {
        var camera = App.World.Create(name, Transform).Add<Camera>();
        camera.Transform.Position = new Vector3(App.Screen.Width / 2, App.Screen.Height / 2, 0);
        (camera.Orthographic, camera.HalfHeight, camera.Near, camera.Far) = (true, App.Screen.Height / 2, -Reach, Reach);
        (camera.Clear, camera.Depth) = (CameraClear.DepthOnly, CameraDepth);
        (camera.Layers, camera.EventLayers) = (Layers.UI, Layers.None);
        return camera;
    }

    sealed class Holder
    {
        public UIRoot? Root;
    }
}
