/*
 * Shows, closes and creates the log viewer. ShowOrHide and Close look it up in the current world
 * on each call, so they hold no reference that could outlive it.
 */
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Static access to the in-game log viewer.</summary>
public static class ReporterExpand
{
    public static void ShowOrHide()
    {
        // Find has already logged the failure, so there is nothing left to do here.
        if (Find("reporter显示失败，场景中没有Reporter组件！") is not { } viewer) return;
        if (viewer.Shown) viewer.Close();
        else viewer.Show();
    }

    public static void Close() => Find("reporter关闭失败，场景中没有Reporter组件！")?.Close();

    public static LogViewer? CreateReporter(SceneObject? go)
    {
        if (go == null) CustomDebug.LogError("CreateRepoter failed, go is null");
        return MyUITools.AddComponentX<LogViewer>(go);
    }

    /// <param name="failure">The error logged if there is no viewer.</param>
    static LogViewer? Find(string failure)
    {
        var viewer = App.Current.World.FindComponent<LogViewer>();
        if (viewer == null) CustomDebug.LogError(failure);
        return viewer;
    }
}
