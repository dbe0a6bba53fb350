/*
 * Checks that the load factory manager creates registered parts, loads them, reports their
 * combined progress and destroys them as one group. The parts write their loads and unloads to a
 * shared list, whose order the test compares at the end.
 */
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class LoadFactoryTests : IDisposable
{
    sealed class Part(float percent, List<string> done) : AbstractLoadFactory
    {
        public override float Percent { get; set; } = percent;

        public override void StartDownloadRes() => done.Add($"load {Percent}");

        public override void Destroy(string reason) => done.Add($"{reason} {Percent}");
    }

    readonly GameStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Map_parts_load_and_unload_together()
    {
        var loads = LoadFactoryManager.Instance;
        var done = new List<string>();
        Assert.Equal(1, loads.OnProgress());
        loads.Use(LoadFactoryType.Player, () => new Part(0, done));
        loads.Use(LoadFactoryType.Dup, () => new Part(1, done));
        loads.Use(LoadFactoryType.Scene, () => new Part(0.5f, done));
        foreach (var type in Enum.GetValues<LoadFactoryType>().Reverse()) loads.AddLoadFactoryMember(type);
        loads.AddLoadFactoryMember(LoadFactoryType.Scene);
        Assert.Equal(["[加载工厂] 上一个场景尚未退出!"], stage.Errors);
        loads.LoadRes();
        // The parts stand at 0, 1 and 0.5, and (0 + 1 + 0.5) / 3 gives 0.5.
        Assert.Equal(0.5f, loads.OnProgress());
        loads.OnExit("leave");
        // The first exit has already let the parts go, so this one adds nothing to the list.
        loads.OnExit("again");
        Assert.Equal(["load 1", "load 0.5", "load 0", "leave 1", "leave 0.5", "leave 0"], done);
    }
}
