using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The camera of one preview slot, and the pooled texture that it renders to.</summary>
sealed class PreviewCamera
{
    const int DepthBits = 24, MaxTextureSize = 4096;

    /// <summary>Brings the ground into view while footprints are shown.</summary>
    static readonly Vector3 FOOT_CAMERA_POS_CORRECT = new(0.16f, -0.44f, 0.24f);

    /// <summary>From the viewer's upper left. The map's light would come from behind the model, and be dim in a cave.</summary>
    static readonly Vector3 KeyLight = new(0.55f, -0.55f, 0.63f);

    readonly SceneObject cameraGO;
    readonly Vector3 renderActorPos;

    /// <param name="afterAnimation">Called every frame, between the animators and rendering.</param>
    public PreviewCamera(int index, Vector3 renderActorPos, Action afterAnimation)
    {
        this.renderActorPos = renderActorPos;
        cameraGO = App.Current.World.Create($"PrerenderCamGO_{index}");
        cameraGO.Transform.Position = renderActorPos + new Vector3(0, 0.8f, 2.5f);
        cameraGO.Transform.Euler = new(0, 180, 0);
        Camera = new Camera { Enabled = false, Background = Color.Clear, Near = 0.1f, Far = 40, EventLayers = 0 };
        Camera.StudioLight = KeyLight;
        // UI effects, such as the tutorial's finger, are drawn in screen pixels by every camera that has their layer.
        Camera.Layers = ~Layers.UI;
        cameraGO.Add(Camera);
        cameraGO.Add(new LateHook(afterAnimation));
        if (BloomEffect.LodPass) cameraGO.Add<BloomEffect>();
    }

    public Camera Camera { get; }

    public RenderTexture? Texture => Camera.Target;

    /// <summary>Keeps the current placement if the entity has no camera of the requested type.</summary>
    public void ApplyCamData(PreviewCamData[]? placements, in PreviewModelInfo info)
    {
        if (placements == null || (uint)info.previewCamType >= placements.Length) return;
        var placement = placements[(int)info.previewCamType];
        var correction = info.footprintID > 0 ? FOOT_CAMERA_POS_CORRECT : Vector3.Zero;
        cameraGO.Transform.Position = renderActorPos + placement.offsetPos + info.camerPos + correction;
        cameraGO.Transform.Euler = placement.dir;
        Camera.FieldOfView = info.camFOV > 0 ? info.camFOV : placement.camFOV;
    }

    /// <summary>Starts rendering. Another size replaces the texture at once.</summary>
    public void SetRenderTexture(int width, int height)
    {
        width = Math.Clamp(width, 1, MaxTextureSize);
        height = Math.Clamp(height, 1, MaxTextureSize);
        if (Texture?.Width == width && Texture.Height == height) return;
        RecycleRenderTexture();
        Camera.Target = RenderTextureManager.Instance.GetTemporary(width, height, DepthBits);
        Camera.Enabled = true;
    }

    public void Destroy()
    {
        RecycleRenderTexture();
        cameraGO.DestroyNow();
    }

    /// <summary>Also disables the camera, which would render to the screen without a target.</summary>
    void RecycleRenderTexture()
    {
        if (Texture is { } renTex) RenderTextureManager.Instance.ReleaseTemporary(renTex);
        Camera.Target = null;
        Camera.Enabled = false;
    }

    sealed class LateHook(Action action) : Component
    {
        protected override void OnLateUpdate() => action();
    }
}
