using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Draws a preloaded ground mesh for one camera and one frame. Draws nothing if an asset is missing.</summary>
public static class GroundDrawer
{
    /// <summary>The meshes are modelled upright.</summary>
    static readonly Matrix4x4 LayFlat = Matrix4x4.CreateRotationX(-MathF.PI / 2);

    public static void DrawGround(Vector3 pos, Camera cam) => DrawPlaneGround(pos, cam);

    public static void DrawPlaneGround(Vector3 pos, Camera cam) => Shared.Of<Shapes>().Ground.Draw(pos, cam);

    public static void DrawCircle(Vector3 pos, Camera cam) => Shared.Of<Shapes>().Circle.Draw(pos, cam);

    sealed class Shapes
    {
        public Shape Ground { get; } = new("rawimgbg/Mesh/mesh_ground", "rawimgbg/Material/mat_ground");

        public Shape Circle { get; } = new("rawimgbg/Mesh/mesh_circle", "rawimgbg/Material/mat_circle");
    }

    sealed class Shape(string meshPath, string materialPath)
    {
        Mesh? mesh;
        Material? material;

        public void Draw(Vector3 pos, Camera camera)
        {
            // A change of language destroys the preloaded assets and loads them again.
            if (!mesh.Exists()) mesh = ResourcesHelper.Load(meshPath) as Mesh;
            if (!material.Exists()) material = ResourcesHelper.Load(materialPath) as Material;
            if (mesh == null || material == null) return;
            App.Current.RenderPipeline.DrawMesh(mesh, LayFlat with { Translation = pos }, material, Layers.Default, camera);
        }
    }
}
