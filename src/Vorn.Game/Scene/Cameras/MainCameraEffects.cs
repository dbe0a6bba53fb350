using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Finds the main camera, and enables or disables it and its post effects.</summary>
sealed class MainCameraEffects
{
    Camera? mainCam;
    BloomEffect? mainCamBloom;

    /// <summary>Cached, because the engine only finds the camera while it is enabled.</summary>
    public Camera? Camera => mainCam.Exists() ? mainCam : Find();

    public void Hide()
    {
        if (Camera is not { } camera) return;
        AllowBloom(false);
        camera.Enabled = false;
    }

    public void Show()
    {
        Camera?.Enabled = true;
        UpdateLod();
    }

    public void UpdateLod()
    {
        if (Camera is { } camera) AllowBloom(camera.Enabled);
    }

    public void SetGray(bool gray)
    {
        if (Camera is not { } camera) return;
        camera.Object.GetOrAdd<GreyEffect>().Enabled = gray;
        AllowBloom(!gray);
    }

    Camera? Find()
    {
        mainCam = App.Current.RenderPipeline.MainCamera;
        mainCam?.EventLayers = Layers.None;
        mainCamBloom = mainCam?.Object.Get<BloomEffect>();
        return mainCam;
    }

    void AllowBloom(bool allowed)
    {
        if (mainCamBloom.Exists()) mainCamBloom.Enabled = allowed && BloomEffect.LodPass;
    }
}
