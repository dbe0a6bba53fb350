using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The picture behind the loading screen. The start pictures take turns, as far as there are any.</summary>
sealed class LoadingBackground
{
    /// <summary>Seconds that a picture stays.</summary>
    const float MaxShowTime = 20;

    /// <summary>The highest number of a start picture.</summary>
    const int MaxHotTex = 5;

    /// <summary>Of the start pictures, in pixels.</summary>
    const float PictureWidth = 793, PictureHeight = 1024;

    readonly List<Texture2D> startTextureList = [];
    readonly Texture2D? first = BuiltInPicture(ResourcesPath.startTexName);
    Texture2D? bgTexture;
    Rect bgRect;
    float lastShowTime = App.Current.Clock.RealTime;
    bool closed;

    public LoadingBackground() => bgTexture = first;

    /// <summary>Shows a picture until the next one's turn.</summary>
    public void Show(Texture2D? picture) => bgTexture = picture;

    /// <summary>The package may hold start pictures as files, which a publisher exchanges.</summary>
    public void LoadStartPictures()
    {
        for (var index = 0; index <= MaxHotTex; index++)
        {
            var name = ResourcesPath.GetAdTextureName(index, isPackage: false);
            var file = PathManager.GetResourcesDownPath(name);
            if (App.Current.Files.Exists(file)) LoadController.Instance.LoadTextureFileAsset(file, OnLoadTextureFinish, name);
            else OnLoadTextureFinish(name, null);
        }
    }

    public void Lay(ReferenceScreen screen)
    {
        var scale = Math.Max(screen.Width / PictureWidth, screen.Height / PictureHeight);
        var (width, height) = (PictureWidth * scale, PictureHeight * scale);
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
        gui.Picture(bgRect, bgTexture, crop: true);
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

    static Texture2D? BuiltInPicture(string name) => LoadingResources.Picture(ResourcesPath.GetAdTextureName(name));

    void OnLoadTextureFinish(string name, object? loaded)
    {
        if (closed) return;
        name = Path.GetFileNameWithoutExtension(name);
        if (loaded is Texture2D texture)
        {
            startTextureList.Add(texture);
            if (name == ResourcesPath.startTexName) bgTexture = texture;
        }
        else if ((name == ResourcesPath.startTexName ? first : BuiltInPicture(name)) is { } builtIn)
        {
            startTextureList.Add(builtIn);
        }
    }
}
