using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Darkens all that lies below the topmost dialog. There is one layer, which moves among the depths that want it.</summary>
public sealed class BlackImgManager
{
    const float darkColor = 0.706f;

    // Ascending.
    readonly List<int> blackImgArray = [];
    Canvas? canvas;
    Image? blackImg;
    bool isGuideLocked;

    [ForScripts]
    public static BlackImgManager Instance => Shared.Of<BlackImgManager>();

    public void Init() => isGuideLocked = false;

    public void Reset() => HideBlackImg();

    public void Destroy() => HideBlackImg();

    /// <param name="CanvasDepth">The sorting order that it lies at.</param>
    /// <param name="UIViewID">The dialog that it is for, of which the host shell hears; may be empty.</param>
    [ForScripts]
    public void ShowBlackImg(int CanvasDepth, string UIViewID)
    {
        if (isGuideLocked) return;
        if (!canvas.Exists()) Create();
        (canvas!.Enabled, blackImg!.Enabled) = (true, true);
        blackImg.Color = Color.Black.WithAlpha(darkColor);
        canvas.SortingOrder = CanvasDepth;
        blackImgArray.Add(CanvasDepth);
        blackImgArray.Sort();
        if (UIViewID != "") NativeInterfaceHelp.OpenUI(UIViewID, 0, "");
    }

    /// <summary>The highest of the depths wants it no more.</summary>
    [ForScripts]
    public void HideBlackImg()
    {
        if (isGuideLocked || !canvas.Exists() || blackImgArray.Count == 0) return;
        blackImgArray.RemoveAt(blackImgArray.Count - 1);
        if (blackImgArray.Count > 0) canvas.SortingOrder = blackImgArray[^1];
        else (canvas.Enabled, blackImg!.Enabled) = (false, false);
    }

    /// <summary>The tutorial takes the layer for itself.</summary>
    [ForScripts]
    public void ShowGuideImg()
    {
        ShowBlackImg(Config.guideBlack, "");
        isGuideLocked = true;
    }

    [ForScripts]
    public void HideGuideImg()
    {
        isGuideLocked = false;
        HideBlackImg();
    }

    void Create()
    {
        var (root, screen) = (UIRoot.Instance, App.Current.Screen);
        var thing = App.Current.World.Create("BLACK_IMG_Canvas", root.RootTransform);
        canvas = root.AddCanvas(thing, 100);
        var picture = App.Current.World.Create("blackImage", thing.Transform);
        thing.Layer = picture.Layer = Layers.UI;
        blackImg = picture.Add<Image>();
        var rect = picture.Transform.MakeRect();
        (rect.AnchorMin, rect.AnchorMax) = (new Vector2(0.5f), new Vector2(0.5f));
        rect.SizeDelta = new Vector2(screen.Width, screen.Height);
        picture.Transform.Position = new Vector3(screen.Width / 2f, screen.Height / 2f, 0);
    }
}
