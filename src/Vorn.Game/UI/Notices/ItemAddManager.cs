using Vorn.Core;
using Vorn.Script;

namespace Vorn.UI;

/// <summary>One gained item to announce.</summary>
/// <param name="itemProp">The icon's properties; see <see cref="ItemProps"/>.</param>
public readonly record struct ItemAddVo(int[]? itemProp, string? name, string? countText, string? rightTopText);

/// <summary>Shows gained items as a column of pop-ups, which grows at the bottom and empties from the top.</summary>
public sealed class ItemAddManager
{
    internal const int showMaxCount = 7;

    readonly Queue<ItemAddVo> itemAddVoQueue = new();

    // Top slot first.
    readonly List<ItemAddComp> ShowItemAddCompList = [];

    // A pop-up is created only when the pool is empty, so there are never more than showMaxCount + 1.
    readonly Queue<ItemAddComp> itemAddPool = new();
    readonly NoticeCanvas itemAddRoot = new("HUD_ItemAddRoot", sortingOrder: 158);

    bool isPaused;

    [ForScripts]
    public static ItemAddManager Instance => Shared.Of<ItemAddManager>();

    public void Init() => itemAddVoQueue.Clear();

    public void OnEnter() { }

    /// <summary>Clears the screen. Pending requests stay queued.</summary>
    public void OnExit()
    {
        while (ShowItemAddCompList.Count > 0) RemoveFromScene(0);
    }

    public void Reset()
    {
        OnExit();
        while (itemAddPool.TryDequeue(out var comp)) comp.Destroy();
    }

    public void OnDestroy() => Reset();

    /// <summary>The scripts' name for <see cref="ShowOne"/>.</summary>
    [ForScripts]
    public void Show(int[]? iconProps, string? showText, string? countText, string? rightTopText) =>
        ShowOne(iconProps, showText, countText, rightTopText);

    /// <summary>Queues a pop-up. One starts per frame.</summary>
    public void ShowOne(int[]? iconProps, string? showText, string? countText, string? rightTopText) =>
        itemAddVoQueue.Enqueue(new ItemAddVo(iconProps, showText, countText, rightTopText));

    /// <summary>Hides the pop-ups and lets all of them wait, for as long as a page is open that they would cover.</summary>
    [ForScripts]
    internal void SetPaused(bool paused)
    {
        if (isPaused == paused) return;
        isPaused = paused;
        itemAddRoot.Root.Active = !paused;
    }

    public void Update()
    {
        if (isPaused) return;
        if (itemAddVoQueue.TryDequeue(out var request)) ShowOneItemAddComp(request);
        var count = ShowItemAddCompList.Count;
        for (var i = count - 1; i >= 0; i--)
        {
            if (ShowItemAddCompList[i].Update() >= 1) RemoveFromScene(i);
        }
        if (ShowItemAddCompList.Count == count) return;
        for (var i = 0; i < ShowItemAddCompList.Count; i++) ShowItemAddCompList[i].updatePos(i);
    }

    void ShowOneItemAddComp(ItemAddVo request)
    {
        if (!itemAddPool.TryDequeue(out var comp))
        {
            comp = new ItemAddComp();
            comp.SetParent(itemAddRoot.Root);
        }
        comp.Show(request.itemProp, request.name, request.countText, request.rightTopText);
        if (ShowItemAddCompList.Count >= showMaxCount) RemoveFromScene(0);
        ShowItemAddCompList.Add(comp);
        for (var i = 0; i < ShowItemAddCompList.Count; i++) ShowItemAddCompList[i].DoShowTween(i);
    }

    void RemoveFromScene(int index)
    {
        ShowItemAddCompList[index].Hide();
        itemAddPool.Enqueue(ShowItemAddCompList[index]);
        ShowItemAddCompList.RemoveAt(index);
    }
}
