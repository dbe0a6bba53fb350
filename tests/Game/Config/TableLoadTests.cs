using CusProtobuf;
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class TableLoadTests : IDisposable
{
    const string Path = "exlfile/snareecont";

    readonly TableStage stage = new();
    readonly List<string> answers = [];

    static ExlDataManger Queue => ExlDataManger.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void One_load_answers_all_who_ask_for_a_file()
    {
        stage.Put("snareecont", [1, 2]);
        byte[]? first = null;
        Queue.RequestExlData(new ExlDataRequest(Path, (path, content) =>
        {
            first = (byte[]?)content;
            answers.Add($"first {path}");
            // Within an answer, too, a file that is there is answered at once, and another one later.
            Queue.RequestExlData(new ExlDataRequest(Path, (_, _) => answers.Add("inner")));
            Queue.RequestExlData(new ExlDataRequest("exlfile/other", (_, _) => answers.Add("other")));
        }));
        Queue.RequestExlData(new ExlDataRequest(Path, (_, content) => answers.Add($"second {ReferenceEquals(content, first)}")));
        Assert.Empty(answers);
        stage.StepUntil(() => answers.Count == 4);
        Assert.Equal([$"first {Path}", "inner", "second True", "other"], answers);
        Assert.Equal([1, 2], first!);
    }

    [Fact]
    public void When_its_time_is_up_the_rest_waits_in_its_order()
    {
        string[] names = ["a", "b", "c", "d"];
        foreach (var name in names)
        {
            Queue.RequestExlData(new ExlDataRequest($"exlfile/{name}", (path, _) =>
            {
                answers.Add(path[^1..]);
                stage.Game.Time.Advance(0.003);
            }));
        }
        List<int> counts = [];
        while (answers.Count < names.Length)
        {
            Queue.Update();
            counts.Add(answers.Count);
            stage.Game.Step();
        }
        Assert.Equal(names, answers);
        Assert.Equal([2, 4], counts.Where(static count => count > 0));
    }

    [Fact]
    public void A_file_that_can_t_be_had_is_looked_for_again_when_somebody_asks()
    {
        Ask("a");
        Ask("b");
        var file = Queue.FindTheSameData(Path)!;
        file.ExlInfoLoaded(Path, null);
        Queue.Update();
        Queue.Update();
        Assert.Equal(["a none", "b none"], answers);
        Assert.Equal([$"[资源]表格为空:{Path}"], stage.Game.Errors);

        stage.Put("snareecont", [3]);
        Ask("c");
        stage.StepUntil(() => answers.Count == 3);
        Assert.Equal("c 3", answers[2]);

        void Ask(string who) => Queue.RequestExlData(
            new ExlDataRequest(Path, (_, content) => answers.Add($"{who} {(content is byte[] bytes ? bytes[0] : "none")}")));
    }

    [Fact]
    public void The_start_goes_on_once_a_broken_table_has_been_replaced()
    {
        var tables = TableManager.Instance;
        stage.Put("langalltextecont", [0xFF, 0xFF]);
        stage.Put(new ConstECont_Assemble { constEContList = { new ConstECont { id = 70701, content = "7" } } });
        var started = 0;
        tables.OnResUpdateCompleted(() => started++);
        stage.StepUntil(() => ConstTable.GetThinkingID() == 7 && stage.Game.Errors.Any());
        stage.Game.Step(frames: 10);
        Assert.Equal(0, started);

        stage.Put(new LangAllTextECont_Assemble { langAllTextEContList = { new LangAllTextECont { id = 1, content = "甲乙" } } });
        tables.RequestMissing();
        stage.StepUntil(() => started > 0);
        Assert.Equal("甲乙", LangAllTextTable.GetConfigByID(1)?.content);
        Assert.Equal(1, started);
        Assert.Single(stage.Game.Errors, line => line.StartsWith("Table exlfile/langalltextecont"));
    }
}
