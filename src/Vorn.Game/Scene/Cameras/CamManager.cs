using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Stand-in: finds the main camera, but never moves it.</summary>
public sealed class CamManager
{
    Camera? mainCam;

    public static CamManager Instance => Shared.Of<CamManager>();

    public Camera? MainCam => mainCam.Exists() ? mainCam : mainCam = FindMain();

    public Camera? UICam { get; set; }

    public void Init() { }

    public void Upate() { } // sic

    public void LateUpate() { } // sic

    public void ChangeCamMode(ECamType type) { }

    public void UpdateFieldOfView() { }

    public void ShowMainCam() => Show(true);

    public void HideMainCam() => Show(false);

    public void Destroy() => Shared.Forget<CamManager>();

    static Camera? FindMain() => App.Current.World.Roots
        .Select(static root => root.Object.Get<Camera>()).FirstOrDefault(static camera => camera?.Tag == Camera.MainTag);

    void Show(bool shown)
    {
        if (MainCam is { } camera) camera.Enabled = shown;
    }
}
