using System.Runtime.InteropServices;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;
using Microsoft.Xna.Framework.Graphics.PackedVector;
using Vorn.Engine;

namespace Vorn.Bench;

/// <summary>
/// The <see cref="Crowd"/> through SkinnedEffect. MonoGame has no animator, so this samples the clip with our own code and
/// multiplies the matrices in a plain loop, without any scene objects, culling or sorting.
/// </summary>
sealed class MonoGameCrowd : IDisposable
{
    readonly GraphicsDevice device;
    readonly SkinnedEffect effect;
    readonly VertexBuffer vertices;
    readonly IndexBuffer indices;
    readonly Matrix[] palette = new Matrix[Crowd.Bones];
    readonly Matrix[] bindPoses =
        [.. Enumerable.Range(0, Crowd.Bones).Select(static bone => Matrix.CreateTranslation(0, -bone * Crowd.BoneLength, 0))];

    float time;

    public MonoGameCrowd(GraphicsDevice device, Microsoft.Xna.Framework.Graphics.Texture2D texture)
    {
        this.device = device;
        var mesh = Crowd.Mesh;
        vertices = new VertexBuffer(device, SkinnedVertex.Declaration, mesh.Vertices.Length, BufferUsage.WriteOnly);
        vertices.SetData([.. Enumerable.Range(0, mesh.Vertices.Length).Select(i => SkinnedVertex.Of(mesh, i))]);
        indices = new IndexBuffer(device, IndexElementSize.ThirtyTwoBits, mesh.Submeshes[0].Length, BufferUsage.WriteOnly);
        indices.SetData(mesh.Submeshes[0]);
        effect = new SkinnedEffect(device)
        {
            Texture = texture,
            WeightsPerVertex = 2,
            PreferPerPixelLighting = true,
            // MonoGame is right-handed; the mirrored view gives the same image as ours.
            View = Matrix.CreateTranslation(0, 0, Crowd.CameraDistance) * Matrix.CreateScale(1, 1, -1),
            Projection = Matrix.CreatePerspectiveFieldOfView(
                MathHelper.ToRadians(Crowd.FieldOfView), device.Viewport.AspectRatio, Crowd.Near, Crowd.Far),
        };
    }

    public void Draw()
    {
        time += Crowd.FrameSeconds;
        device.DepthStencilState = DepthStencilState.Default;
        device.BlendState = BlendState.Opaque;
        device.SetVertexBuffer(vertices);
        device.Indices = indices;
        for (var i = 0; i < Crowd.Figures; i++)
        {
            Pose((time + Crowd.PhaseOf(i)) % Crowd.Clip.Length);
            effect.SetBoneTransforms(palette);
            effect.World = Matrix.CreateTranslation(Crowd.PositionOf(i));
            effect.CurrentTechnique.Passes[0].Apply();
            device.DrawIndexedPrimitives(PrimitiveType.TriangleList, 0, 0, indices.IndexCount / 3);
        }
    }

    public void Dispose()
    {
        effect.Dispose();
        vertices.Dispose();
        indices.Dispose();
    }

    void Pose(float clipTime)
    {
        var parent = Matrix.Identity;
        for (var bone = 0; bone < Crowd.Bones; bone++)
        {
            var local = Matrix.CreateFromQuaternion(Crowd.Clip.Transforms[bone].Rotations.Sample(clipTime));
            local.Translation = Crowd.OffsetOf(bone);
            parent = local * parent;
            palette[bone] = bindPoses[bone] * parent;
        }
    }

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    readonly record struct SkinnedVertex(Vector3 Position, Vector3 Normal, Vector2 Uv, Byte4 Bones, Vector4 Weights)
    {
        public static readonly VertexDeclaration Declaration = new(
            new VertexElement(0, VertexElementFormat.Vector3, VertexElementUsage.Position, 0),
            new VertexElement(12, VertexElementFormat.Vector3, VertexElementUsage.Normal, 0),
            new VertexElement(24, VertexElementFormat.Vector2, VertexElementUsage.TextureCoordinate, 0),
            new VertexElement(32, VertexElementFormat.Byte4, VertexElementUsage.BlendIndices, 0),
            new VertexElement(36, VertexElementFormat.Vector4, VertexElementUsage.BlendWeight, 0));

        public static SkinnedVertex Of(Mesh mesh, int i) => new(
            mesh.Vertices[i], mesh.Normals[i], mesh.Uv[i], new Byte4(mesh.Weights[i].Bone0, mesh.Weights[i].Bone1, 0, 0),
            mesh.Weights[i].Weights);
    }
}
