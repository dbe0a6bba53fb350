/*
 * Tracks the bindings and fixed-function state of one OpenGL context, and issues a call only where
 * the requested value differs from the tracked one. This holds only while these bindings and
 * states are changed through this class, and while deletions are announced with the Forget
 * methods. Set compares a whole pass state first and then its parts, and passes each changed part
 * to a method that translates it to OpenGL. Textures are edited on a unit of their own.
 */
using Silk.NET.OpenGL;

namespace Vorn.Engine.Platform.Gl;

/// <summary>Caches OpenGL state to skip redundant calls.</summary>
sealed class GlState(GL gl)
{
    // The last texture unit is reserved for editing textures, which leaves the bindings for draws untouched.
    const int Units = 16, EditUnit = Units - 1;

    /// <summary>
    /// Indexed by the value of Blend, so the order must match the enum. The source factor for alpha
    /// is One in SetBlend: with the second row, alpha 0.5 over 0.5 gives 0.5 + 0.5 * 0.5 = 0.75,
    /// where SrcAlpha would give 0.5.
    /// </summary>
    static readonly (BlendingFactor Source, BlendingFactor Target, BlendingFactor AlphaTarget)[] Blends =
    [
        (BlendingFactor.One, BlendingFactor.Zero, BlendingFactor.Zero),
        (BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.OneMinusSrcAlpha),
        (BlendingFactor.SrcAlpha, BlendingFactor.One, BlendingFactor.One),
        (BlendingFactor.DstColor, BlendingFactor.Zero, BlendingFactor.One),
        (BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.OneMinusSrcAlpha),
    ];

    /// <summary>
    /// Indexed by the number in StencilState.Operation.
    /// </summary>
    static readonly StencilOp[] StencilOperations =
    [
        StencilOp.Keep, StencilOp.Zero, StencilOp.Replace, StencilOp.Incr, StencilOp.Decr, StencilOp.Invert,
        StencilOp.IncrWrap, StencilOp.DecrWrap,
    ];

    /// <summary>
    /// OpenGL also starts with 0 bound to each unit.
    /// </summary>
    readonly uint[] textures = new uint[Units];
    PassState state = new() { Cull = Cull.Off, DepthTest = Comparison.Disabled };
    uint program, vertexArray, target;
    int unit;
    bool mirrored;

    public uint Framebuffer => target;

    public void UseProgram(uint name)
    {
        if (program != name) gl.UseProgram(program = name);
    }

    public void BindVertexArray(uint name)
    {
        if (vertexArray != name) gl.BindVertexArray(vertexArray = name);
    }

    public void BindFramebuffer(uint name)
    {
        if (target != name) gl.BindFramebuffer(FramebufferTarget.Framebuffer, target = name);
    }

    public void BindTexture(int to, uint name)
    {
        // Returns without activating the unit, so callers must not rely on it being active
        // afterwards.
        if (textures[to] == name) return;
        ActivateUnit(to);
        gl.BindTexture(TextureTarget.Texture2D, textures[to] = name);
    }

    /// <summary>Binds a texture as the target of subsequent uploads and parameter changes.</summary>
    public void EditTexture(uint name)
    {
        // Needed even if the texture is already bound here, since BindTexture then returns early
        // and edits would reach the texture of another unit.
        ActivateUnit(EditUnit);
        BindTexture(EditUnit, name);
    }

    /// <summary>Call on deletion: OpenGL unbinds a deleted object and may reuse its name.</summary>
    public void ForgetTexture(uint name)
    {
        var bound = textures.AsSpan();
        // The same texture may be bound to several units, so all of them are reset.
        bound.Replace(name, 0u);
    }

    /// <inheritdoc cref="ForgetTexture"/>
    public void ForgetVertexArray(uint name)
    {
        if (vertexArray == name) vertexArray = 0;
    }

    /// <inheritdoc cref="ForgetTexture"/>
    public void ForgetFramebuffer(uint name)
    {
        if (target == name) target = 0;
    }

    /// <param name="isMirrored">True if the model matrix has a negative determinant, which flips the winding order.</param>
    public void Set(in PassState next, bool isMirrored = false)
    {
        // The winding is not part of the pass state, so it must be checked before the early return
        // for an equal state.
        if (mirrored != isMirrored)
        {
            mirrored = isMirrored;
            gl.FrontFace(mirrored ? FrontFaceDirection.Ccw : FrontFaceDirection.CW);
        }
        if (next == state) return;
        if (next.Blend != state.Blend) SetBlend(next.Blend);
        if (next.Cull != state.Cull) SetCull(next.Cull);
        if (next.DepthTest != state.DepthTest || next.DepthWrite != state.DepthWrite) SetDepth(next.DepthTest, next.DepthWrite);
        if (next.DepthBias != state.DepthBias) SetBias(next.DepthBias);
        if (next.ColorMask != state.ColorMask) SetColorMask(next.ColorMask);
        if (next.Stencil != state.Stencil) SetStencil(next.Stencil);
        state = next;
    }

    /// <summary>
    /// Relies on Comparison listing its values from Never on in OpenGL's order, so the one after
    /// Never becomes Less. Callers must handle Disabled themselves, as it has no counterpart.
    /// </summary>
    static DepthFunction Function(Comparison comparison) => DepthFunction.Never + ((int)comparison - (int)Comparison.Never);

    void ActivateUnit(int next)
    {
        if (unit != next) gl.ActiveTexture(TextureUnit.Texture0 + (unit = next));
    }

    void SetBlend(Blend blend)
    {
        SetEnabled(EnableCap.Blend, blend != Blend.Off);
        var (source, to, alphaTo) = Blends[(int)blend];
        gl.BlendFuncSeparate(source, to, BlendingFactor.One, alphaTo);
    }

    void SetCull(Cull cull)
    {
        SetEnabled(EnableCap.CullFace, cull != Cull.Off);
        gl.CullFace(cull == Cull.Front ? TriangleFace.Front : TriangleFace.Back);
    }

    /// <summary>
    /// A disabled test with writing turns into an enabled test that always passes, so depth is
    /// still written.
    /// </summary>
    void SetDepth(Comparison test, bool write)
    {
        // Without the test OpenGL would not write either.
        SetEnabled(EnableCap.DepthTest, write || test is not (Comparison.Disabled or Comparison.Always));
        gl.DepthFunc(test == Comparison.Disabled ? DepthFunction.Always : Function(test));
        gl.DepthMask(write);
    }

    void SetBias((float Slope, float Steps) bias)
    {
        // Slope scales with the steepness of the triangle, while Steps counts the smallest
        // resolvable depth differences.
        SetEnabled(EnableCap.PolygonOffsetFill, bias != default);
        gl.PolygonOffset(bias.Slope, bias.Steps);
    }

    /// <summary>
    /// Bit 8 is red, 4 green, 2 blue and 1 alpha: 15 writes everything, and 14 leaves alpha alone.
    /// </summary>
    void SetColorMask(int mask) => gl.ColorMask((mask & 8) != 0, (mask & 4) != 0, (mask & 2) != 0, (mask & 1) != 0);

    void SetStencil(in StencilState stencil)
    {
        var on = stencil.Comparison != Comparison.Disabled;
        SetEnabled(EnableCap.StencilTest, on);
        // The mask also limits clears of the stencil buffer, even with the test off, so all 8 bits
        // are opened again.
        gl.StencilMask(on ? (uint)stencil.WriteMask : 255);
        if (!on) return;
        // The cast works because OpenGL uses the same constants for depth and stencil functions.
        gl.StencilFunc((StencilFunction)Function(stencil.Comparison), stencil.Reference, (uint)stencil.ReadMask);
        // A number outside the table takes its nearest end.
        var operation = StencilOperations[Math.Clamp(stencil.Operation, 0, StencilOperations.Length - 1)];
        // The operation applies only where both the stencil and the depth test pass; otherwise the
        // value stays.
        gl.StencilOp(StencilOp.Keep, StencilOp.Keep, operation);
    }

    void SetEnabled(EnableCap capability, bool on)
    {
        if (on) gl.Enable(capability);
        else gl.Disable(capability);
    }
}
