using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>Dims everything below the topmost dialog. A single overlay is drawn at the highest requested depth.</summary>
public sealed class BlackImgManager
{
    const float darkColor = 0.706f;

    // Requested sorting orders, ascending.
    readonly List<int> blackImgArray = [];
    Canvas? canvas;
    Image? blackImg;
    bool isGuideLocked;

    // Hides minus shows that were ignored during the lock: the dialogs that had opened before it and are now closed.
    int pendingHides;

    [ForScripts]
    public static BlackImgManager Instance => Shared.Of<BlackImgManager>();

    public void Init() => isGuideLocked = false;

    /// <summary>Drops all requests and the tutorial's lock, because their owners do not outlive a reset.</summary>
    public void Reset()
    {
        isGuideLocked = false;
        pendingHides = 0;
        RemoveHighest(blackImgArray.Count);
    }

    public void Destroy() => Reset();

    /// <param name="CanvasDepth">Sorting order of the overlay.</param>
    /// <param name="UIViewID">Id of the dialog, reported to the host shell; may be empty.</param>
    [ForScripts]
    public void ShowBlackImg(int CanvasDepth, string UIViewID)
    {
        if (isGuideLocked)
        {
            pendingHides--;
            return;
        }
        if (!canvas.Exists()) Create();
        canvas!.Enabled = true;
        blackImg!.Enabled = true;
        blackImg.Color = Color.Black.WithAlpha(darkColor);
        canvas.SortingOrder = CanvasDepth;
        blackImgArray.Add(CanvasDepth);
        blackImgArray.Sort();
        if (UIViewID != "") NativeInterfaceHelp.OpenUI(UIViewID, 0, "");
    }

    /// <summary>Removes the highest requested depth, and hides the overlay when none is left.</summary>
    [ForScripts]
    public void HideBlackImg()
    {
        if (isGuideLocked) pendingHides++;
        else RemoveHighest(1);
    }

    /// <summary>Shows the overlay for the tutorial. Other requests do not change it until <see cref="HideGuideImg"/>.</summary>
    [ForScripts]
    public void ShowGuideImg()
    {
        if (!isGuideLocked) ShowBlackImg(Config.guideBlack, "");
        isGuideLocked = true;
    }

    [ForScripts]
    public void HideGuideImg()
    {
        RemoveHighest(1 + Math.Max(pendingHides, 0));
        isGuideLocked = false;
        pendingHides = 0;
    }

    void RemoveHighest(int count)
    {
        count = Math.Min(count, blackImgArray.Count);
        blackImgArray.RemoveRange(blackImgArray.Count - count, count);
        if (!canvas.Exists()) return;
        if (blackImgArray.Count > 0)
        {
            canvas.SortingOrder = blackImgArray[^1];
        }
        else
        {
            canvas.Enabled = false;
            blackImg!.Enabled = false;
        }
    }

    void Create()
    {
        var (root, screen) = (UIRoot.Instance, App.Current.Screen);
        var canvasObject = App.Current.World.Create("BLACK_IMG_Canvas", root.RootTransform);
        canvas = root.AddCanvas(canvasObject, 100);
        var imageObject = App.Current.World.Create("blackImage", canvasObject.Transform);
        canvasObject.Layer = imageObject.Layer = Layers.UI;
        blackImg = imageObject.Add<Image>();
        var rect = imageObject.Transform.MakeRect();
        rect.AnchorMin = new Vector2(0.5f);
        rect.AnchorMax = new Vector2(0.5f);
        rect.SizeDelta = new Vector2(screen.Width, screen.Height);
        imageObject.Transform.Position = new Vector3(screen.Width / 2f, screen.Height / 2f, 0);
    }
}
