/*
 * Checks that Shared.Of creates one object per type on first use and returns it until Forget drops
 * that type or, without a type, all of them.
 */
using Vorn.Core;

namespace Vorn.Game.Tests;

public class SharedTests
{
    sealed class Inner;

    sealed class Outer
    {
        /// <summary>
        /// Runs while Of&lt;Outer&gt; is still building its object, so Of must allow a nested call.
        /// </summary>
        public Inner Inner { get; } = Shared.Of<Inner>();
    }

    [Fact]
    public void Each_game_has_one_instance_per_type_until_cleared()
    {
        using var stage = new GameStage();
        var outer = Shared.Of<Outer>();
        Assert.Same(outer, Shared.Of<Outer>());
        Assert.Same(outer.Inner, Shared.Of<Inner>());
        Shared.Forget<Outer>();
        Assert.NotSame(outer, Shared.Of<Outer>());
        Assert.Same(outer.Inner, Shared.Of<Inner>());
        Shared.Forget();
        Assert.NotSame(outer.Inner, Shared.Of<Inner>());
    }

    [Fact]
    public void Worker_threads_have_no_instances()
    {
        using var stage = new GameStage();
        Shared.Of<Inner>();
        Exception? error = null;
        // Caught inside the thread, since an exception leaving it would end the process.
        var worker = new Thread(() => error = Record.Exception(Shared.Of<Inner>));
        worker.Start();
        worker.Join();
        Assert.IsType<InvalidOperationException>(error);
    }
}
