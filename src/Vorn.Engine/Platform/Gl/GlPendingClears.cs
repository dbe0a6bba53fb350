namespace Vorn.Engine.Platform.Gl;

/// <param name="Color">Null keeps the colour buffer.</param>
/// <param name="Depth">Clears both depth and stencil.</param>
readonly record struct ClearRequest(Color? Color, bool Depth);

/// <summary>
/// Clears of whole render textures, postponed until the texture is used. Most are superseded before that, by the next camera's
/// clear or by a full-screen pass, and an empty frame needs no render texture at all.
/// </summary>
sealed class GlPendingClears
{
    readonly Dictionary<RenderTexture, ClearRequest> clears = [];

    /// <summary>Any texture with a pending clear; null if there is none.</summary>
    public RenderTexture? Next
    {
        get
        {
            foreach (var (target, _) in clears) return target;
            return null;
        }
    }

    public void Add(RenderTexture target, ClearRequest clear)
    {
        var earlier = Take(target);
        var merged = new ClearRequest(clear.Color ?? earlier.Color, clear.Depth || earlier.Depth);
        if (merged != default) clears.Add(target, merged);
    }

    /// <summary>Removes and returns the pending clear; the default value clears nothing.</summary>
    public ClearRequest Take(RenderTexture target) => clears.Remove(target, out var clear) ? clear : default;

    /// <summary>Like <see cref="Take"/>, but a depth clear stays pending.</summary>
    public Color? TakeColor(RenderTexture target)
    {
        var clear = Take(target);
        Add(target, clear with { Color = null });
        return clear.Color;
    }
}
