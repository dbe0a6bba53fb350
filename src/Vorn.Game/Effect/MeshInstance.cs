using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>An after-image: draws one mesh at a fixed placement with the X-ray material, which fades it out.</summary>
public sealed class MeshInstance
{
    readonly Mesh mesh;
    readonly Material mat = new(App.Current.RenderPipeline.Shaders.Find("Effect/Xray")!);
    Matrix4x4 matrix;

    /// <summary>Seconds shown so far.</summary>
    float percent;

    public MeshInstance(int id, Mesh mesh, Color color)
    {
        this.id = id;
        this.mesh = mesh;
        mat.SetColor("_MainColor", color);
    }

    public int id { get; }

    public bool isInUsed { get; private set; } // sic

    public void StartShow(Matrix4x4 placement)
    {
        percent = 0;
        isInUsed = true;
        matrix = placement;
    }

    /// <summary>Draws the mesh for this frame. Returns the seconds shown so far, or 0 while not in use.</summary>
    public float OnProcess()
    {
        if (!isInUsed) return 0;
        percent += App.Current.Clock.Delta;
        mat.SetFloat("_Percent", percent);
        App.Current.RenderPipeline.DrawMesh(mesh, matrix, mat, Layers.Default, CamManager.Instance.MainCam);
        return percent;
    }

    public void EndShow() => isInUsed = false;
}
