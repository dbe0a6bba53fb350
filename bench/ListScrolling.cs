using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using Vorn.UI;
using Vorn.World.Tests;

namespace Vorn.Bench;

/// <summary>
/// A scrolling frame of a very long list against that of a short list, using the sample world's leaderboard and chat panels.
/// The client stays on the login screen, so that the list is most of the frame's work.
/// </summary>
sealed class ListScrolling(WorldStage stage, GameClient client)
{
    const int Short = 100, LongList = 100_000, LongQueue = 10_000;
    const int TouchLevel = 130, Frames = 40;
    const float PixelsPerFrame = 40;

    public static IEnumerable<Result> Run()
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 0 });
        var client = stage.Start();
        client.WaitForPanel("login_view");
        var bench = new ListScrolling(stage, client);
        return
        [
            .. bench.Compare("list", LongList, bench.FillList),
            .. bench.Compare("queue", LongQueue, bench.FillQueue),
        ];
    }

    static DDataUpdateReq[] Entry(int index)
    {
        var request = new DDataUpdateReq();
        // The same number of digits for every entry, so that both lists lay out equally long texts.
        request.SetChangeContentReq("nick", index.ToString("D6", CultureInfo.InvariantCulture));
        return [request];
    }

    IEnumerable<Result> Compare(string name, int count, Func<int, Scroller> fill)
    {
        var (few, many) = (fill(Short), fill(count));
        yield return new Result($"adding {count:N0} entries to a {name}, ms", many.FillTime.TotalMilliseconds, 1000);
        var race = new Race($"scrolling a {name} of {count:N0} against {Short}", 2, () => Scroll(many), () => Scroll(few));
        foreach (var result in race.Run()) yield return result;
        few.View.UiPanel!.Recycle();
        many.View.UiPanel!.Recycle();
    }

    Scroller FillList(int count)
    {
        var list = Open("ranking_view").GetDynamicListViewByID("rows")!;
        list.SetDynamicStyle("ranking_cell", TouchLevel);
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < count; i++) list.AddDynamicContent(Entry(i));
        var fillTime = Stopwatch.GetElapsedTime(start);
        list.SetPosToIndex(count / 2);
        return new Scroller(list, list.MoveContent, fillTime);
    }

    Scroller FillQueue(int count)
    {
        var queue = Open("chat_view").GetDQueueViewByID("lines")!;
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < count; i++) queue.EnqueueData(i % 2, Entry(i));
        var fillTime = Stopwatch.GetElapsedTime(start);
        queue.AttachIndexToTop(count / 2);
        return new Scroller(queue, queue.MoveContent, fillTime);
    }

    /// <summary>Opens the panel as a nested panel, because a full panel exists only once.</summary>
    UICompInstance Open(string name)
    {
        var panel = UICompInstanceManager.Instance.RequestRes(name, null, needSelfCanvas: false);
        panel.Show();
        client.StepUntil(() => panel.Status == UICompInstance.PanelStatus.Normal);
        return panel;
    }

    /// <summary>Drags forward and back.</summary>
    void Scroll(Scroller scroller)
    {
        var finger = new Vector2(360, 200);
        scroller.View.StartMoveContent(finger);
        for (var frame = 0; frame < Frames; frame++)
        {
            finger.Y += frame < Frames / 2 ? PixelsPerFrame : -PixelsPerFrame;
            scroller.Move(finger);
            stage.Step();
        }
    }

    sealed record Scroller(DynamicView View, Action<Vector2> Move, TimeSpan FillTime);
}
