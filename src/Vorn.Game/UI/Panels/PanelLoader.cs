using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Holds the cache reference to a panel's description, and the callbacks that wait for the panel to be built.</summary>
sealed class PanelLoader(string pnlResPath)
{
    readonly List<Action> loadFinishCallback = [];
    AssetLeases? description;

    /// <summary>Runs once, after the other callbacks.</summary>
    public Action? additionalFinishCallback { private get; set; }

    public bool HasFailed => description is { HasFailed: true };

    /// <summary>Requests the description, unless an earlier request is pending or has succeeded.</summary>
    public void Request(LoadResFinishDelegate onLoaded)
    {
        if (description is { HasFailed: false }) return;
        description = new AssetLeases(failed: null);
        description.Request<object>(ScriptableObjLab.Instance, pnlResPath, asset => onLoaded(pnlResPath, asset));
    }

    public void Release()
    {
        description?.Release();
        description = null;
    }

    public void AddCallback(Action callback) => loadFinishCallback.Add(callback);

    /// <summary>Runs and removes the callbacks. An exception from a callback is logged, and the others still run.</summary>
    public void RunCallbacks()
    {
        var (waiting, additional) = (loadFinishCallback.ToArray(), additionalFinishCallback);
        ClearCallbacks();
        foreach (var callback in waiting) App.Current.Guard(callback);
        if (additional != null) App.Current.Guard(additional);
    }

    public void ClearCallbacks()
    {
        loadFinishCallback.Clear();
        additionalFinishCallback = null;
    }
}
