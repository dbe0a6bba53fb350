namespace Vorn.Engine;

/// <summary>Pictures that are drawn into for a moment, kept a while for the next who asks for the same size.</summary>
sealed class RenderTexturePool
{
    const int FramesKept = 60;

    readonly List<(RenderTexture Texture, int Frame)> free = [];

    public RenderTexture Borrow(int width, int height, int depthBits)
    {
        for (var i = free.Count - 1; i >= 0; i--)
        {
            var texture = free[i].Texture;
            if (texture.Width != width || texture.Height != height || texture.DepthBits != depthBits) continue;
            free.RemoveAt(i);
            if (!texture.Exists()) continue;
            (texture.Filter, texture.Wrap) = (TextureFilter.Linear, TextureWrap.Clamp);
            return texture;
        }
        return new RenderTexture(width, height, depthBits) { Name = "borrowed" };
    }

    public void Return(RenderTexture texture, int frame)
    {
        // Given back twice, it would later belong to two at once.
        foreach (var (known, _) in free)
        {
            if (known == texture) return;
        }
        free.Add((texture, frame));
    }

    /// <summary>Once a frame: destroys what nobody has asked for lately.</summary>
    public void Sweep(int frame)
    {
        while (free.Count > 0 && frame - free[0].Frame > FramesKept)
        {
            free[0].Texture.Destroy();
            free.RemoveAt(0);
        }
    }
}
