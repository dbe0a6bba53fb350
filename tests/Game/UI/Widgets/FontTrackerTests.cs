/*
 * Checks that texts are rebuilt when a dynamic font's atlas changes, and that only one tracker
 * component does this work. The first test counts VerticesChanged to separate the engine's own
 * rebuilds from the tracker's. The second adds, duplicates and removes trackers.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class FontTrackerTests : IDisposable
{
    readonly GameStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Texts_are_rebuilt_at_the_end_of_the_frame_after_the_atlas_changes()
    {
        StaticModuleFunc.IsLogFontDebug = true;
        StaticModuleFunc.ForceRebuildFont();
        Assert.True(Said("[Font] After ForceRebuildFont ,DefaultFont:- ,SpecialFont:-"));
        var text = stage.App.World.Create("text").Add<Text>();
        text.Font = Font.BuiltIn;
        text.Content = "text";
        var rebuilt = 0;
        text.VerticesChanged += () => rebuilt++;
        stage.Step();
        // Enough glyphs to make the atlas grow more than once.
        for (var size = 20; size < 60; size++) Font.BuiltIn.Request("abcdefghijklmnopqrstuvwxyz", size);
        // Taken after the glyph requests, so that rebuilds made by the engine itself are not
        // credited to the tracker.
        var byEngine = rebuilt;
        Assert.True(byEngine > 0);
        stage.Step();
        // However often the atlas grew, the tracker adds one rebuild in the next frame, and none
        // in the frame after that.
        Assert.Equal(byEngine + 1, rebuilt);
        stage.Step();
        Assert.Equal(byEngine + 1, rebuilt);
        var atlas = Font.BuiltIn.Atlas;
        Assert.True(Said($"Texture of dynamic font \"built-in\" is enlarged to {atlas.Width}x{atlas.Height}."));
        StaticModuleFunc.ForceRebuildFont();
        // A forced rebuild takes effect within the call, without a step.
        Assert.Equal(byEngine + 2, rebuilt);
    }

    [Fact]
    public void Second_tracker_is_rejected_without_destroying_its_object()
    {
        StaticModuleFunc.AddFontTracker();
        StaticModuleFunc.AddFontTracker();
        var root = MainUpdate.Instance.Object;
        Assert.Single(root.GetAll<DynamicFontTextureRebuildTracker>());
        var other = stage.App.World.Create("other");
        other.Add<DynamicFontTextureRebuildTracker>();
        stage.Step();
        // Only the surplus component goes, with one error, while the object that carried it stays.
        Assert.Equal((true, null), (other.Exists(), other.Get<DynamicFontTextureRebuildTracker>()));
        Assert.Single(stage.Errors);
        StaticModuleFunc.RemoveFontTracker();
        // Added in the same frame as the removal. The old tracker must not count as a duplicate,
        // or the new one would be rejected with a second error.
        StaticModuleFunc.AddFontTracker();
        stage.Step();
        Assert.NotNull(root.Get<DynamicFontTextureRebuildTracker>());
        Assert.Single(stage.Errors);
    }

    /// <summary>
    /// Only the end is compared, so a prefix on the log line does not matter.
    /// </summary>
    bool Said(string end) => stage.Lines.Exists(line => line.Text.EndsWith(end, StringComparison.Ordinal));
}
