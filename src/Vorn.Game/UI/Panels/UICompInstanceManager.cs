using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Creates panels and pools recycled panels by name.</summary>
public sealed class UICompInstanceManager
{
    /// <summary>Minimum time in seconds that a recycled panel stays in the pool.</summary>
    public const float PANEL_DESTROY_TIME = 30;

    /// <summary>Seconds between pool cleanups.</summary>
    public const float PANEL_CHECK_DESTROY_TIME = 3.8f;

    /// <summary>Periodic cleanup runs only when the pool holds more panels than this.</summary>
    public const int PANEL_CHECK_DESTROY_COUNT = 90;

    readonly List<UICompInstance> usingPnlList = [];
    // Oldest first.
    readonly List<UICompInstance> recycledPnlList = [];
    float lastCheckDestroyTime;

    public static UICompInstanceManager Instance => Shared.Of<UICompInstanceManager>();

    static float Now => App.Current.Clock.Time;

    /// <summary>Returns a pooled or new panel. A full panel that is already in use is taken from its current owner.</summary>
    /// <param name="callBack">Called when the panel has loaded; immediately if it already has.</param>
    /// <param name="needSelfCanvas">True for a full panel, false for a panel nested in another.</param>
    /// <param name="asElemIndex">Cell index, if the panel is a list or queue cell.</param>
    /// <returns>The panel, which may still be loading. Changes are queued and applied once it has loaded.</returns>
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
            if (recycled.IsObjectDestroyed)
            {
                DestroyUIPanel(recycled);
                continue;
            }
            recycledPnlList.Remove(recycled);
            usingPnlList.Add(recycled);
            recycled.ReUse(callBack, asElemIndex);
            return recycled;
        }
        var created = new UICompInstance(cid, callBack, needSelfCanvas, asElemIndex);
        usingPnlList.Add(created);
        created.OnStartLoad();
        return created;
    }

    public void Recycle(UICompInstance? uiComp) => uiComp?.Recycle();

    /// <summary>Called only by <see cref="UICompInstance.Recycle"/>.</summary>
    /// <param name="toPool">Moves a cell's object out of its parent panel and under <see cref="UIPool"/>.</param>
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
        // Reverse order destroys cells before their list, which would otherwise recycle them.
        foreach (var panel in Enumerable.Reverse(usingPnlList).ToArray()) DestroyUIPanel(panel);
        foreach (var panel in recycledPnlList.ToArray()) DestroyUIPanel(panel);
    }

    /// <param name="forceDestroy">Also destroys panels whose keep-alive time has not run out.</param>
    /// <param name="destroyOldestOne">Stops after the first full panel, to limit the work per call.</param>
    public void DestroyRecycledPanels(bool forceDestroy, bool destroyOldestOne)
    {
        var expired = recycledPnlList.FindAll(panel => panel.Status == UICompInstance.PanelStatus.Recycled
            && (forceDestroy || Now - panel.RecycleTime >= PANEL_DESTROY_TIME));
        if (destroyOldestOne)
        {
            var full = expired.FindIndex(static panel => panel.HasSelfCanvas);
            if (full >= 0) expired.RemoveRange(full + 1, expired.Count - full - 1);
        }
        foreach (var panel in expired) DestroyUIPanel(panel);
    }

    public void Update()
    {
        if (Now - lastCheckDestroyTime > PANEL_CHECK_DESTROY_TIME && recycledPnlList.Count > PANEL_CHECK_DESTROY_COUNT)
        {
            lastCheckDestroyTime = Now;
            DestroyRecycledPanels(forceDestroy: false, destroyOldestOne: true);
        }
        // An update may add or remove panels. Added panels get their first update in the next frame.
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

    public void ClearWhenSwitchingScene(bool force) =>
        DestroyRecycledPanels(force, destroyOldestOne: false);

    /// <summary>Returns the newest panel in use with this name, or null.</summary>
    public UICompInstance? GetUsingUIPanel(string? cid) => usingPnlList.FindLast(panel => panel.CustomId == cid);

    /// <summary>Returns the most recently recycled panel with this name, or null.</summary>
    public UICompInstance? GetRecycledUIPanel(string? cid) => recycledPnlList.FindLast(panel => panel.CustomId == cid);

    public UIComponent? GetUIElement(string? uiPnlCid, string? uiElemCid) => GetUsingUIPanel(uiPnlCid)?.GetElement(uiElemCid);

    public void ChangeLanguage()
    {
        foreach (var panel in usingPnlList) panel.ChangeLanguage();
        foreach (var panel in recycledPnlList) panel.ChangeLanguage();
    }
}
