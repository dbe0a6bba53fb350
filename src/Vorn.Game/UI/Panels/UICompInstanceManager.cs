using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Makes panels, and keeps those that were put away for the next who wants one of their name.</summary>
public sealed class UICompInstanceManager
{
    /// <summary>Seconds that a panel is kept at least.</summary>
    public const float PANEL_DESTROY_TIME = 30;

    /// <summary>Seconds between two sweeps.</summary>
    public const float PANEL_CHECK_DESTROY_TIME = 3.8f;

    /// <summary>As many may be kept without a sweep.</summary>
    public const int PANEL_CHECK_DESTROY_COUNT = 90;

    readonly List<UICompInstance> usingPnlList = [];
    // The one that was put away first comes first.
    readonly List<UICompInstance> recycledPnlList = [];
    float lastCheckDestroyTime;

    public static UICompInstanceManager Instance => Shared.Of<UICompInstanceManager>();

    static float Now => App.Current.Clock.Time;

    /// <summary>Gives the panel of a name. A full panel that somebody uses changes hands.</summary>
    /// <param name="callBack">Gets the panel once it is loaded, now if it is.</param>
    /// <param name="needSelfCanvas">It is a full panel and not a part of another one.</param>
    /// <param name="asElemIndex">Of the cell that it is to serve as.</param>
    /// <returns>It may still be loading; what is changed of it meanwhile counts from then on.</returns>
    public UICompInstance RequestRes(
        string cid, BaseDelegate<string, UICompInstance, int?>? callBack, bool needSelfCanvas, int? asElemIndex = null)
    {
        if (needSelfCanvas && GetUsingUIPanel(cid) is { } used)
        {
            used.ReUse(callBack, asElemIndex);
            return used;
        }
        while (GetRecycledUIPanel(cid) is { } recycled)
        {
            if (recycled.IsLost)
            {
                DestroyUIPanel(recycled);
                continue;
            }
            recycledPnlList.Remove(recycled);
            usingPnlList.Add(recycled);
            recycled.ReUse(callBack, asElemIndex);
            return recycled;
        }
        var made = new UICompInstance(cid, callBack, needSelfCanvas, asElemIndex);
        usingPnlList.Add(made);
        made.OnStartLoad();
        return made;
    }

    public void Recycle(UICompInstance? uiComp) => uiComp?.Recycle();

    /// <summary>Only the panel itself calls it.</summary>
    /// <param name="toPool">Takes its object out of the panel that it is a cell of.</param>
    public void RecycleDirectly(UICompInstance uiComp, bool toPool)
    {
        if (toPool && uiComp.GameObj.Exists()) uiComp.GameObj.Transform.SetParent(UIPool.Instance.UIPanelPool);
        recycledPnlList.Add(uiComp);
        if (!usingPnlList.Remove(uiComp)) CustomDebug.LogError($"[资源]UIPanel回收失败，不在管理范围！(CID:{uiComp.CustomId})");
    }

    public void DestroyUIPanel(UICompInstance? uiComp)
    {
        if (uiComp != null && (recycledPnlList.Remove(uiComp) || usingPnlList.Remove(uiComp))) uiComp.Destroy();
    }

    public void DestroyAllPanels()
    {
        // The cells of a list come after it, and would be put away by it.
        foreach (var panel in Enumerable.Reverse(usingPnlList).ToArray()) DestroyUIPanel(panel);
        foreach (var panel in recycledPnlList.ToArray()) DestroyUIPanel(panel);
    }

    /// <param name="forceDestroy">However short they have been kept.</param>
    /// <param name="destroyOldestOne">Ends with the first full panel, so that little is destroyed at a time.</param>
    public void DestroyRecycledPanels(bool forceDestroy, bool destroyOldestOne)
    {
        var due = recycledPnlList.FindAll(panel => panel.Status == UICompInstance.PanelStatus.Recycled
            && (forceDestroy || Now - panel.RecycleTime >= PANEL_DESTROY_TIME));
        if (destroyOldestOne)
        {
            var full = due.FindIndex(static panel => panel.HasSelfCanvas);
            if (full >= 0) due.RemoveRange(full + 1, due.Count - full - 1);
        }
        foreach (var panel in due) DestroyUIPanel(panel);
    }

    public void Update()
    {
        if (Now - lastCheckDestroyTime > PANEL_CHECK_DESTROY_TIME && recycledPnlList.Count > PANEL_CHECK_DESTROY_COUNT)
        {
            lastCheckDestroyTime = Now;
            DestroyRecycledPanels(forceDestroy: false, destroyOldestOne: true);
        }
        // Panels may come and go meanwhile; those that come have their first update in the next frame.
        var count = usingPnlList.Count;
        for (var i = 0; i < Math.Min(count, usingPnlList.Count); i++)
        {
            try
            {
                usingPnlList[i].Update();
            }
            catch (Exception e)
            {
                App.Current.Log.Exception(e);
            }
        }
    }

    public void Reset() => DestroyRecycledPanels(forceDestroy: true, destroyOldestOne: false);

    public void Destroy() => DestroyAllPanels();

    public void ClearWhenSwitchingScene(bool forece) => // sic
        DestroyRecycledPanels(forece, destroyOldestOne: false);

    /// <summary>The newest of this name that somebody uses.</summary>
    public UICompInstance? GetUsingUIPanel(string? cid) => usingPnlList.FindLast(panel => panel.CustomId == cid);

    /// <summary>The last of this name that was put away.</summary>
    public UICompInstance? GetRecycledUIPanel(string? cid) => recycledPnlList.FindLast(panel => panel.CustomId == cid);

    public UIComponent? GetUIElement(string? uiPnlCid, string? uiElemCid) => GetUsingUIPanel(uiPnlCid)?.GetElement(uiElemCid);

    public void ChangeLanguage()
    {
        foreach (var panel in usingPnlList) panel.ChangeLanguage();
        foreach (var panel in recycledPnlList) panel.ChangeLanguage();
    }
}
