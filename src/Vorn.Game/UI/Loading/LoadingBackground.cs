using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The loading screen's background image. Cycles randomly through the splash images, if there are any.</summary>
sealed class LoadingBackground
{
    /// <summary>Seconds for which each image is shown.</summary>
    const float MaxShowTime = 20;

    /// <summary>The highest splash image index.</summary>
    const int MaxHotTex = 5;

    /// <summary>The size of the splash images, in pixels.</summary>
    const float ImageWidth = 793, ImageHeight = 1024;

    readonly List<Texture2D> startTextureList = [];
    readonly Texture2D? first = BuiltInTexture(ResourcesPath.startTexName);
    Texture2D? bgTexture;
    Rect bgRect;
    float lastShowTime = App.Current.Clock.RealTime;
    bool closed;

    public LoadingBackground() => bgTexture = first;

    /// <summary>Shows a texture until the next scheduled image change.</summary>
    public void Show(Texture2D? texture) => bgTexture = texture;

    /// <summary>Loose image files in the package, which a publisher can replace, override the built-in splash images.</summary>
    public void LoadSplashImages()
    {
        for (var index = 0; index <= MaxHotTex; index++)
        {
            var name = ResourcesPath.GetAdTextureName(index, isPackage: false);
            var file = PathManager.GetResourcesDownPath(name);
            if (App.Current.Files.Exists(file)) LoadController.Instance.LoadTextureFileAsset(file, OnLoadTextureFinish, name);
            else OnLoadTextureFinish(name, null);
        }
    }

    public void UpdateLayout(ReferenceScreen screen)
    {
        var scale = Math.Max(screen.Width / ImageWidth, screen.Height / ImageHeight);
        var (width, height) = (ImageWidth * scale, ImageHeight * scale);
        bgRect = new Rect(screen.CenterX - (width / 2), screen.CenterY - (height / 2), width, height);
    }

    public void Draw(Gui gui)
    {
        var now = App.Current.Clock.RealTime;
        if (startTextureList.Count > 0 && now - lastShowTime >= MaxShowTime)
        {
            lastShowTime = now;
            bgTexture = startTextureList[App.Current.Random.Next(startTextureList.Count)];
        }
        gui.DrawTexture(bgRect, bgTexture, crop: true);
    }

    public void Unload()
    {
        closed = true;
        for (var index = 1; index < startTextureList.Count; index++)
        {
            BytesTextureManager.Instance.DestroyTexture(ResourcesPath.GetAdTextureName(index, isPackage: false));
        }
        foreach (var texture in startTextureList) texture.Destroy();
        startTextureList.Clear();
        first?.Destroy();
        bgTexture?.Destroy();
        bgTexture = null;
    }

    static Texture2D? BuiltInTexture(string name) => LoadingResources.FindTexture(ResourcesPath.GetAdTextureName(name));

    void OnLoadTextureFinish(string name, object? loaded)
    {
        if (closed) return;
        name = Path.GetFileNameWithoutExtension(name);
        if (loaded is Texture2D texture)
        {
            startTextureList.Add(texture);
            if (name == ResourcesPath.startTexName) bgTexture = texture;
        }
        else if ((name == ResourcesPath.startTexName ? first : BuiltInTexture(name)) is { } builtIn)
        {
            startTextureList.Add(builtIn);
        }
    }
}
