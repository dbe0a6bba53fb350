using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>A rune in a button. The materials of two images that masks may cut off draw its place and its state.</summary>
public sealed class RuneButton : BaseButton
{
    /// <summary>What the first material shows for an empty place.</summary>
    const int Empty = 8;

    const string PlaceOrState = "_Float0", Selected = "_Float1";

    readonly List<MaskImage> maskImageComps;
    readonly Image? mainImage;

    // What the first material shows for a place that isn't empty.
    readonly float place;
    int picID;

    public RuneButton(ButtonView bv, ElementData elemData) : base(bv, elemData)
    {
        if (transform.Children is [var first, ..]) mainImage = first.Object.Get<Image>();
        if (mainImage != null) mainImage.Color = mainImage.Color.WithAlpha(0);
        maskImageComps = bv.Object.GetAll<MaskImage>();
        foreach (var image in maskImageComps)
        {
            if (image.Material is not { Name: not ("" or defaultMatName) } shared) break;
            mats.Add(image.Material = new Material(shared));
        }
        if (mats.Count > 0) place = mats[0].GetFloat(PlaceOrState);
    }

    Material? Mark => mats.Count > 1 ? mats[1] : null;

    /// <param name="iconPorps">The picture, 0 for an empty place, and the state from 0 to 3.</param>
    /// <inheritdoc/>
    public override void SetItemIcon(int[]? iconPorps, bool isInDyn)
    {
        if (iconPorps is not [var picture, var state, ..]) return;
        picID = picture;
        if (mainImage.Exists()) mainImage.Color = mainImage.Color.WithAlpha(picID == 0 ? 0 : 1);
        if (mats.Count > 0) mats[0].SetFloat(PlaceOrState, picID == 0 ? Empty : place);
        Mark?.SetFloat(PlaceOrState, state);
    }

    public override void SetItemIconSelected(int selectedProp)
    {
        if (Mark is not { } mark) return;
        mark.SetFloat(Selected, selectedProp);
        if (mark.GetFloat(PlaceOrState) != 3) mark.SetFloat(PlaceOrState, selectedProp == 1 ? 1 : picID != 0 ? 2 : 0);
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        foreach (var material in mats) material.Destroy();
        mats.Clear();
        if (mainImage.Exists()) mainImage.Sprite = null;
    }
}
