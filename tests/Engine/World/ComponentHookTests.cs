/*
 * Checks when lifecycle hooks run and in which order, by having Recorder components write to one
 * shared list. Calls returns the entries and empties the list, so each expectation covers only
 * what happened since the previous read. Some hooks run directly inside Add, Active or DestroyNow,
 * while others need a Step, and the position of the reads tells these apart.
 */
namespace Vorn.Engine.Tests;

public sealed class ComponentHookTests : IDisposable
{
    readonly Stage stage = new();
    readonly List<string> calls = [];

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Also called without using the result, to discard the entries of the preparation.
    /// </summary>
    string Calls()
    {
        var text = string.Join(" ", calls);
        calls.Clear();
        return text;
    }

    Recorder Add(string name, Transform? below = null, string fails = "")
    {
        // The list and the failing hook must be set before the component is added, because adding
        // it already runs the first hooks.
        var recorder = new Recorder { Calls = calls, Fails = fails };
        stage.World.Create(name, below).Add(recorder);
        return recorder;
    }

    [Fact]
    public void A_component_runs_from_its_first_frame_until_it_is_destroyed()
    {
        var a = Add("a");
        Assert.Equal("a.created a.on", Calls());
        stage.Step();
        // The gui hook runs twice per frame. The first-frame hook does not come back when the
        // component is enabled again below.
        Assert.Equal("a.first a.update a.late a.gui a.gui", Calls());
        a.Enabled = false;
        stage.Step();
        Assert.Equal("a.off", Calls());
        a.Enabled = true;
        stage.Step();
        Assert.Equal("a.on a.update a.late a.gui a.gui", Calls());
        a.Object.Destroy();
        // Destroy only marks the object: it lives through one more full frame and gets its last
        // two hooks at the end of it. DestroyNow, used in the tests below, does not wait.
        Assert.True(a.Exists());
        stage.Step();
        Assert.Equal("a.update a.late a.gui a.gui a.off a.destroyed", Calls());
        Assert.False(a.Exists() || a.Object.Exists());
    }

    [Fact]
    public void Toggling_a_parent_notifies_all_descendants_in_order()
    {
        var root = Add("root");
        var child = Add("child", root.Transform);
        Add("grandchild", child.Transform);
        Calls();
        root.Object.Active = false;
        Assert.Equal("root.off child.off grandchild.off", Calls());
        // The child is already off through its parent, so nothing is reported. It now stays off
        // when the root returns, and takes the grandchild with it.
        child.Object.Active = false;
        root.Object.Active = true;
        Assert.Equal("root.on", Calls());
        // Only the root was still running, so only it is switched off, but all three are
        // destroyed, parent first.
        root.Object.DestroyNow();
        Assert.Equal("root.off root.destroyed child.destroyed grandchild.destroyed", Calls());
    }

    sealed class DetachOnDisable : Component
    {
        /// <summary>
        /// Changes the parent's list of children while the destruction is walking through it.
        /// </summary>
        protected internal override void OnDisabled() => Transform.SetParent(null);
    }

    [Fact]
    public void Child_that_leaves_a_destroyed_parent_in_OnDisabled_survives_and_no_sibling_is_skipped()
    {
        var root = Add("root");
        var refugee = stage.World.Create("refugee", root.Transform).Add<DetachOnDisable>();
        Add("sibling", root.Transform);
        Calls();
        root.Object.DestroyNow();
        // The off hooks all run before the first destroyed hook, which gives the refugee time to
        // leave. Its departure must not make the walk jump over the sibling that moves up.
        Assert.Equal("root.off sibling.off root.destroyed sibling.destroyed", Calls());
        Assert.True(refugee.Exists() && refugee.Running);
    }

    [Fact]
    public void Template_clone_runs_immediately_and_references_its_own_children()
    {
        var template = stage.World.CreateTemplate("lamp");
        var bulb = stage.World.Create("bulb", template.Transform);
        var original = new Recorder { Calls = calls, Friend = bulb };
        template.Add(original);
        stage.Step();
        // A template runs no hooks, not even the created one.
        Assert.Equal("", Calls());

        var copy = template.Copy();
        var twin = copy.Get<Recorder>()!;
        Assert.Equal("lamp(Copy1)", copy.Name);
        Assert.Equal("bulb", twin.Friend!.Name);
        Assert.NotSame(bulb, twin.Friend);
        Assert.Same(copy.Transform, twin.Friend.Transform.Parent);
        // The copy has its own list, so its hooks appear there and the template's list stays
        // empty.
        Assert.Equal(["lamp(Copy1).created", "lamp(Copy1).on"], twin.Calls);
        Assert.Equal("", Calls());
    }

    [Theory]
    [InlineData("created")]
    [InlineData("first")]
    [InlineData("update")]
    [InlineData("late")]
    [InlineData("gui")]
    [InlineData("off")]
    [InlineData("destroyed")]
    public void Hook_exception_is_logged_and_other_hooks_still_run(string hook)
    {
        // For the created hook the exception is thrown inside Add, which must not pass it on.
        // Destroying the object and stepping lets the off and destroyed cases happen too.
        var bad = Add("bad", fails: hook);
        var good = Add("good");
        stage.Step();
        bad.Object.Destroy();
        stage.Step();
        Calls();
        stage.Step();
        Assert.Equal("good.update good.late good.gui good.gui", Calls());
        Assert.Contains(stage.Lines, line => line.Kind == LogKind.Exception && line.Text.Contains($"{hook} fails on purpose"));
        Assert.True(good.Exists());
    }

    /// <summary>
    /// The lower update order runs before the unmarked recorders and the higher late order after
    /// them.
    /// </summary>
    [FrameOrder(Update = -1, Late = 1)]
    sealed class OrderedRecorder : Recorder;

    [Fact]
    public void Type_order_takes_precedence_over_creation_order()
    {
        Add("a");
        stage.World.Create("conductor").Add(new OrderedRecorder { Calls = calls });
        Add("b");
        stage.Step();
        // What remains are the first, update and late entries. The first-frame hooks still follow
        // creation order, so conductor comes second there.
        calls.RemoveAll(call => call.EndsWith("gui") || call.EndsWith("on") || call.EndsWith("created"));
        Assert.Equal("a.first conductor.first b.first conductor.update a.update b.update a.late b.late conductor.late", Calls());
    }
}
