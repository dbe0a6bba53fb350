using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>Streams bone palettes into a uniform buffer and binds the one that the next draw uses.</summary>
sealed unsafe class GlBoneStream(GL gl, bool isSoftware)
{
    public const uint Binding = 1;

    // The bound range must cover the whole block, however few bones a palette has.
    static readonly int BlockBytes = Skeleton.MaxBones * sizeof(BoneMatrix);

    readonly GlStream stream = new(gl, 1 << 20, isSoftware);
    readonly int alignment = gl.GetInteger(GetPName.UniformBufferOffsetAlignment);
    (BonePalette? Palette, int Version) bound;

    public void Bind(BonePalette palette)
    {
        if (bound == (palette, palette.Version)) return;
        bound = (palette, palette.Version);
        var offset = stream.Add(palette.Matrices, alignment, BlockBytes);
        gl.BindBufferRange(BufferTargetARB.UniformBuffer, Binding, stream.Name, offset, (nuint)BlockBytes);
    }
}
