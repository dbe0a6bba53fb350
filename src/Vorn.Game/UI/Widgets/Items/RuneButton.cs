using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Displays a rune in a button. The materials of two <see cref="MaskImage"/>s draw its slot and its state.</summary>
public sealed class RuneButton : BaseButton
{
    /// <summary>Slot material value for an empty slot.</summary>
    const int EmptySlot = 8;

    const string SlotOrState = "_Float0", Selected = "_Float1";

    readonly List<MaskImage> maskImageComps;
    readonly Image? mainImage;

    // Slot material value for an occupied slot.
    readonly float occupiedSlot;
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
        if (mats.Count > 0) occupiedSlot = mats[0].GetFloat(SlotOrState);
    }

    Material? StateMaterial => mats.Count > 1 ? mats[1] : null;

    /// <param name="iconProps">The image id (0 for an empty slot) and the state, from 0 to 3.</param>
    /// <inheritdoc/>
    public override void SetItemIcon(int[]? iconProps, bool isInDyn)
    {
        if (iconProps is not [var imageId, var state, ..]) return;
        picID = imageId;
        if (mainImage.Exists()) mainImage.Color = mainImage.Color.WithAlpha(picID == 0 ? 0 : 1);
        if (mats.Count > 0) mats[0].SetFloat(SlotOrState, picID == 0 ? EmptySlot : occupiedSlot);
        StateMaterial?.SetFloat(SlotOrState, state);
    }

    public override void SetItemIconSelected(int selectedProp)
    {
        if (StateMaterial is not { } material) return;
        material.SetFloat(Selected, selectedProp);
        if (material.GetFloat(SlotOrState) != 3) material.SetFloat(SlotOrState, selectedProp == 1 ? 1 : picID != 0 ? 2 : 0);
    }

    public override void OnDestroy()
    {
        base.OnDestroy();
        foreach (var material in mats) material.Destroy();
        mats.Clear();
        if (mainImage.Exists()) mainImage.Sprite = null;
    }
}
