using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Makes the camera on its object render the player's silhouette into a small texture, and publishes the texture and its
/// projection to all shaders.
/// </summary>
public sealed class RealtimeShadow : Component
{
    const string TextureName = "_ShadowProjTex", MatrixName = "_ShadowProjectM", Keyword = "REALTIME_SHADOW_ON";
    const int TextureSize = 256, DepthBits = 32;
    const float Far = 20;

    /// <summary>Maps clip space to the texture coordinates from 0.05 to 0.95.</summary>
    static readonly Matrix4x4 correction = Matrix4x4.CreateScale(0.45f) * Matrix4x4.CreateTranslation(new Vector3(0.5f));

    /// <summary>Null until the first frame.</summary>
    Camera? cam;

    RenderTexture? renTex;

    ShaderGlobals Globals => App.RenderPipeline.Globals;

    /// <param name="size">Half the side of the covered square, in metres.</param>
    public void AdjustSize(float size) => cam?.HalfHeight = size;

    /// <summary>At every level only the player casts a shadow.</summary>
    public void ChangeLevel(bool isOnlyPlayer) => cam?.Layers = Layers.Player;

    /// <summary>Until it has its texture, the camera would paint over the screen.</summary>
    protected override void OnCreated() => Object.Get<Camera>()?.Enabled = false;

    protected override void OnFirstFrame()
    {
        App.Log.Error("RealtimeShadow Start");
        renTex = RenderTextureManager.Instance.GetTemporary(TextureSize, TextureSize, DepthBits);
        renTex.Wrap = TextureWrap.Clamp;
        cam = Object.GetOrAdd<Camera>();
        cam.FixedAspect = 1;
        cam.Orthographic = true;
        cam.Far = Far;
        cam.Viewport = new Rect(0, 0, 1, 1);
        cam.Clear = CameraClear.Color;
        cam.Background = Color.Clear;
        cam.DepthTexture = cam.Msaa = cam.Hdr = false;
        cam.Layers = Layers.Player;
        cam.Target = renTex;
        cam.ReplacementShader = ResourcesHelper.Load("shadowShader") as Shader;
        // Before the main camera, or the shadow would lag by a frame.
        cam.Depth = -1;
        cam.Enabled = true;

        Globals.SetTexture(TextureName, renTex);
        Globals.SetKeyword(Keyword, true);
    }

    protected override void OnBeforeRender()
    {
        if (cam != null) Globals.SetMatrix(MatrixName, cam.ViewMatrix * cam.ProjectionMatrix * correction);
    }

    protected override void OnDestroyed()
    {
        if (cam == null || renTex == null) return;
        cam.Enabled = false;
        cam.Target = null;
        // The pool will lend the texture to others, and their images must not appear on the ground.
        Globals.SetTexture(TextureName, null);
        Globals.SetKeyword(Keyword, false);
        RenderTextureManager.Instance.ReleaseTemporary(renTex);
    }
}
