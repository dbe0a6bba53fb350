namespace Vorn.Engine;

/// <summary>Pools temporary render textures by size, depth format and sample count.</summary>
sealed class RenderTexturePool
{
    const int MaxIdleFrames = 60;

    readonly List<(RenderTexture Texture, int Frame)> free = [];

    public RenderTexture Rent(int width, int height, int depthBits, int samples = 1)
    {
        for (var i = free.Count - 1; i >= 0; i--)
        {
            var texture = free[i].Texture;
            if (texture.Width != width || texture.Height != height) continue;
            if (texture.DepthBits != depthBits || texture.Samples != samples) continue;
            free.RemoveAt(i);
            if (!texture.Exists()) continue;
            texture.Filter = TextureFilter.Linear;
            texture.Wrap = TextureWrap.Clamp;
            return texture;
        }
        return new RenderTexture(width, height, depthBits) { Name = "pooled", Samples = samples };
    }

    public void Return(RenderTexture texture, int frame)
    {
        // Ignore a double return, which would later hand the texture to two callers.
        foreach (var (pooled, _) in free)
        {
            if (pooled == texture) return;
        }
        free.Add((texture, frame));
    }

    /// <summary>Destroys textures that have been unused for a while. Called once per frame.</summary>
    public void Trim(int frame)
    {
        while (free.Count > 0 && frame - free[0].Frame > MaxIdleFrames)
        {
            free[0].Texture.Destroy();
            free.RemoveAt(0);
        }
    }
}
