using Vorn.Core;

namespace Vorn.Game.Tests;

public class SharedTests
{
    sealed class Inner;

    sealed class Outer
    {
        public Inner Inner { get; } = Shared.Of<Inner>();
    }

    [Fact]
    public void Each_thread_has_one_instance_per_type_until_cleared()
    {
        var outer = Shared.Of<Outer>();
        Assert.Same(outer, Shared.Of<Outer>());
        Assert.Same(outer.Inner, Shared.Of<Inner>());
        Inner? other = null;
        var thread = new Thread(() => other = Shared.Of<Inner>());
        thread.Start();
        thread.Join();
        Assert.NotSame(outer.Inner, other);
        Shared.Forget<Outer>();
        Assert.NotSame(outer, Shared.Of<Outer>());
        Assert.Same(outer.Inner, Shared.Of<Inner>());
        Shared.Forget();
        Assert.NotSame(outer.Inner, Shared.Of<Inner>());
    }
}
