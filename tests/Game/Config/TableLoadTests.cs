/*
 * Checks the queue that loads table files and the start-up that waits for them. A request names a
 * path and a callback; Update, called repeatedly by the stage or the test, delivers the content.
 * Requests for one file share a single load, and callbacks that exceed the time budget wait for a
 * later Update.
 */
using CusProtobuf;
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class TableLoadTests : IDisposable
{
    const string Path = "exlfile/snareecont";

    readonly TableStage stage = new();
    readonly List<string> results = [];

    static ExlDataManger Queue => ExlDataManger.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void One_load_serves_all_requests_for_a_file()
    {
        stage.Put("snareecont", [1, 2]);
        byte[]? first = null;
        Queue.RequestExlData(new ExlDataRequest(Path, (path, content) =>
        {
            first = (byte[]?)content;
            results.Add($"first {path}");
            // Also inside a callback, a loaded file calls back immediately and any other file later.
            Queue.RequestExlData(new ExlDataRequest(Path, (_, _) => results.Add("inner")));
            Queue.RequestExlData(new ExlDataRequest("exlfile/other", (_, _) => results.Add("other")));
        }));
        // Both callbacks receive the same array instance, so one that wrote to it would change
        // what the other reads.
        Queue.RequestExlData(new ExlDataRequest(Path, (_, content) => results.Add($"second {ReferenceEquals(content, first)}")));
        Assert.Empty(results);
        stage.StepUntil(() => results.Count == 4);
        Assert.Equal([$"first {Path}", "inner", "second True", "other"], results);
        Assert.Equal([1, 2], first!);
    }

    [Fact]
    public void Work_beyond_the_time_budget_is_deferred_in_order()
    {
        string[] names = ["a", "b", "c", "d"];
        foreach (var name in names)
        {
            Queue.RequestExlData(new ExlDataRequest($"exlfile/{name}", (path, _) =>
            {
                results.Add(path[^1..]);
                // Each callback costs 3 ms. The first leaves time for another and the second, at 6
                // ms, ends the round, so four callbacks need two updates.
                stage.Game.Time.Advance(0.003);
            }));
        }
        List<int> counts = [];
        while (results.Count < names.Length)
        {
            Queue.Update();
            counts.Add(results.Count);
            stage.Game.Step();
        }
        Assert.Equal(names, results);
        // Updates before the files are ready deliver nothing and are left out.
        Assert.Equal([2, 4], counts.Where(static count => count > 0));
    }

    [Fact]
    public void Tables_still_load_after_two_days()
    {
        // After 172,800 seconds a float can hold the time only in steps of 1/64 s, coarser than
        // the few milliseconds of work allowed per update.
        stage.Game.Time.Advance(48 * 3600);
        stage.Put("snareecont", [1]);
        Queue.RequestExlData(new ExlDataRequest(Path, (path, _) => results.Add(path)));
        stage.StepUntil(() => results.Count == 1);
    }

    [Fact]
    public void Missing_file_is_retried_on_the_next_request()
    {
        Request("a");
        Request("b");
        var file = Queue.FindTheSameData(Path)!;
        // Reports the file as missing directly, without waiting for the real load.
        file.ExlInfoLoaded(Path, null);
        Queue.Update();
        // A second update must neither repeat the callbacks nor log the error again.
        Queue.Update();
        Assert.Equal(["a none", "b none"], results);
        Assert.Equal([$"[资源]表格为空:{Path}"], stage.Game.Errors);

        stage.Put("snareecont", [3]);
        Request("c");
        stage.StepUntil(() => results.Count == 3);
        Assert.Equal("c 3", results[2]);

        void Request(string caller) => Queue.RequestExlData(
            new ExlDataRequest(Path, (_, content) => results.Add($"{caller} {(content is byte[] bytes ? bytes[0] : "none")}")));
    }

    [Fact]
    public void Start_up_continues_once_a_corrupt_table_is_replaced()
    {
        var tables = TableManager.Instance;
        stage.Put("langalltextecont", [0xFF, 0xFF]);
        stage.Put(new ConstECont_Assemble { constEContList = { new ConstECont { id = 70701, content = "7" } } });
        var started = 0;
        tables.OnResUpdateCompleted(() => started++);
        // Waiting for the constant shows that other tables load despite the corrupt one; the
        // further frames then show that start-up is still held back.
        stage.StepUntil(() => ConstTable.GetThinkingID() == 7 && stage.Game.Errors.Any());
        stage.Game.Step(frames: 10);
        Assert.Equal(0, started);

        stage.Put(new LangAllTextECont_Assemble { langAllTextEContList = { new LangAllTextECont { id = 1, content = "甲乙" } } });
        // Only this call requests the failed table again, and start-up then completes exactly
        // once.
        tables.Files.RequestMissing();
        stage.StepUntil(() => started > 0);
        Assert.Equal("甲乙", LangAllTextTable.GetConfigByID(1)?.content);
        Assert.Equal(1, started);
        Assert.Single(stage.Game.Errors, line => line.StartsWith("Table exlfile/langalltextecont"));
    }
}
