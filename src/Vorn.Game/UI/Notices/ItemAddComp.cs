using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>One item pop-up. Its heights are the panel's local position, in pixels from the middle of the screen.</summary>
public sealed class ItemAddComp
{
    // Constants in tenths of a second.
    const int SlideTimeConstant = 7024, LifeConstant = 7025;

    const float DefaultSlotHeight = 81, SlotGap = 10, StartSlots = -4;

    readonly float startY, maxY;
    readonly float lastTime = (ConstText.Float(LifeConstant) ?? 0) * 0.1f;
    readonly float upTime = (ConstText.Float(SlideTimeConstant) ?? 10) * 0.1f;
    UICompInstance screenCompInstance;
    TextView? textView;
    ButtonView? buttonView;

    // Null while the pop-up is idle.
    ItemAddVo? request;
    UIAniVO uiAniVO;
    bool isDoShowTween;
    int index;
    float unitHeight, curY, passTime;

    public ItemAddComp()
    {
        unitHeight = DefaultSlotHeight * UIRoot.ScaleFactorBaseOn720;
        startY = StartSlots * unitHeight;
        maxY = ItemAddManager.showMaxCount * unitHeight;
        screenCompInstance = UICompInstanceManager.Instance.RequestRes("bagadd", UILoaded, needSelfCanvas: false);
    }

    float destinationY => maxY - (unitHeight * index);

    public void SetParent(SceneObject root) => screenCompInstance.SetParent(root.Transform);

    public void Show(int[]? iconProps, string? showText, string? countText, string? rightTopText)
    {
        request = new ItemAddVo(iconProps, showText, countText, rightTopText);
        passTime = 0;
        screenCompInstance.Show();
        SetComp(iconProps, showText, countText, rightTopText);
        MoveTo(startY);
    }

    public void SetComp(int[]? iconProps, string? showText, string? countText, string? rightTopText)
    {
        // A null text would keep that of the previous item.
        textView?.SetText(showText ?? "");
        buttonView?.SetItemIcons(iconProps, isInDyn: false);
        buttonView?.SetText(countText ?? "");
        buttonView?.SetRightTopText(rightTopText ?? "");
    }

    /// <summary>Starts a slide to a slot (0 is the top), and restarts the pop-up's life.</summary>
    public void DoShowTween(int index)
    {
        this.index = index;
        passTime = 0;
        isDoShowTween = true;
        uiAniVO = new UIAniVO(
            screenCompInstance, new Vector2(0, curY), new Vector2(0, destinationY), upTime, null, EUIAniType.LerpPos);
    }

    /// <summary>Jumps to a slot.</summary>
    public void updatePos(int index)
    {
        this.index = index;
        isDoShowTween = false;
        MoveTo(destinationY);
    }

    /// <summary>Returns the fraction of the life that has passed. Only the top pop-up ages, once its slide has ended.</summary>
    public float Update()
    {
        if (!screenCompInstance.IsLoaded) return screenCompInstance.IsLoading ? 0 : 1;
        if (isDoShowTween && uiAniVO.IsInValue()) MoveTo(uiAniVO.GetLerpValue().Y);
        else if (isDoShowTween) updatePos(index);
        var fraction = passTime > 0 ? passTime / lastTime : 0;
        if (index == 0 && !isDoShowTween) passTime += App.Current.Clock.Delta;
        return fraction;
    }

    public void Hide()
    {
        screenCompInstance.Hide();
        request = null;
        isDoShowTween = false;
        index = 0;
        curY = startY;
    }

    public void Destroy()
    {
        Hide();
        UICompInstanceManager.Instance.Recycle(screenCompInstance);
    }

    void UILoaded(string compName, UICompInstance panel, int? asElemIndex)
    {
        screenCompInstance = panel;
        textView = panel.GetTextViewByID("name_txt");
        buttonView = panel.GetButtonViewByID("item_btn");
        if (panel.GetImageViewByID("bg_img") is { } background) unitHeight = background.GetSize().Y + SlotGap;
        if (request is not { } waiting) return;
        Show(waiting.itemProp, waiting.name, waiting.countText, waiting.rightTopText);
        // The slide that started while the panel was loading had a guessed slot height.
        DoShowTween(index);
    }

    void MoveTo(float y)
    {
        curY = y;
        screenCompInstance.SetLocalPosition(new Vector2(0, y));
    }
}
