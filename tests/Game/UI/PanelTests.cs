/*
 * Tests the life of a panel in UICompInstanceManager: request, loading, entering, reuse, recycling
 * and destruction. Request wraps RequestRes and records each load callback in callbacks, while
 * PanelStage collects the show and hide notifications in Notices. Loading takes some frames, so
 * tests request a panel, step the stage until a callback or a status appears, and then check the
 * instance. Panels reads the current singleton on each use, which lets one test replace the stage.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;
using static Vorn.UI.UICompInstance;

namespace Vorn.Game.Tests;

public sealed class PanelTests : IDisposable
{
    readonly PanelStage stage = new();
    readonly List<string> callbacks = [];

    public void Dispose() => stage.Dispose();

    static UICompInstanceManager Panels => UICompInstanceManager.Instance;

    /// <summary>
    /// An entry is the requester, the panel name and the index, such as "2bag" or "bag1"; without
    /// an index nothing follows the name. A request that is not for a cell asks for a canvas of its
    /// own.
    /// </summary>
    UICompInstance Request(string panel, string requester = "", bool asCell = false, int? index = null) => Panels.RequestRes(
        panel, (name, _, number) => callbacks.Add($"{requester}{name}{number}"), needSelfCanvas: !asCell, index);

    [Fact]
    public void Panel_enters_on_its_third_update_and_notifies_when_shown()
    {
        stage.Install("bag", PanelStage.Element("image_1", "a"));
        var panel = Request("bag");
        panel.Show();
        Assert.Equal((PanelStatus.ResLoading, ""), (panel.Status, stage.Notices));
        stage.Stage.StepUntil(() => callbacks.Count > 0);
        // Each status is read before its step, so three times ResLoaded followed by Normal means
        // that the third step completes the entry.
        var statuses = new List<PanelStatus>();
        for (var i = 0; i < 4; i++)
        {
            statuses.Add(panel.Status);
            stage.Stage.Step();
        }
        Assert.Equal([PanelStatus.ResLoaded, PanelStatus.ResLoaded, PanelStatus.ResLoaded, PanelStatus.Normal], statuses);
        // The panel is already showing, so a second Show must not notify again.
        panel.Show();
        panel.Hide();
        Assert.Equal("+bag -bag", stage.Notices);
        Assert.Equal(["bag"], callbacks);
    }

    [Fact]
    public void Changes_made_while_a_panel_loads_are_applied()
    {
        stage.Install("bag", PanelStage.Element("text_1", "a", PanelStage.Text));
        var panel = Request("bag");
        // No element exists yet, so these calls have to be stored. For the same element the last
        // one wins: the text ends as "new" and the element ends active. A change for an unknown id
        // is dropped without harm to the others.
        panel.SetIDActive("a", false);
        panel.SetTextByID("a", "old");
        panel.SetTextByID("a", "new");
        panel.SetPosByID("a", new Vector2(10, 20), false);
        panel.SetIDActive("a", true);
        panel.SetTextByID("nobody", "lost");
        stage.Stage.StepUntil(() => callbacks.Count > 0);
        panel.Show();
        stage.Stage.Step(frames: 5);
        var text = panel.GetTextViewByID("a")!;
        Assert.Equal(("new", new Vector2(10, 20)), (text.Object.Get<Text>()!.Content, panel.GetPosByID("a")));
    }

    /// <summary>Happens on a double tap on an icon, or when a cell is recycled and reused before its panel has loaded.</summary>
    [Theory]
    [InlineData(false, "1bag 2bag")]
    [InlineData(true, "2bag")]
    public void Panel_requested_again_while_loading_waits_for_its_elements(bool recycled, string expectedCallbacks)
    {
        stage.Install("bag", PanelStage.Element("image_1", "a"));
        var first = Request("bag", "1");
        if (recycled) first.Recycle();
        // In the recycled case this comes after Recycle, from an owner that no longer holds the
        // panel, and must still not reach the second owner.
        first.SetIDActive("a", false);
        var second = Request("bag", "2");
        second.Show();
        Assert.Same(first, second);
        Assert.Empty(callbacks);
        stage.Stage.StepUntil(() => callbacks.Count > 0);
        // Both requesters are told when they share the panel, but one that has recycled it gets no
        // callback.
        Assert.Equal(expectedCallbacks, string.Join(' ', callbacks));
        Assert.Equal("+bag", stage.Notices);
        // Recycling the panel discards the first owner's changes.
        Assert.Equal(recycled, second.GetElement("a")!.IsElemShowing);
    }

    [Fact]
    public void Failed_panel_is_retried_on_the_next_request()
    {
        // Nothing is installed under this name yet, so the load fails and the status stays at
        // ResLoading.
        var panel = Request("late", "1");
        stage.Stage.Step(frames: 3);
        Assert.Equal(PanelStatus.ResLoading, panel.Status);
        stage.Install("late");
        // The second request loads again into the same instance, and the first requester's
        // callback is still waiting and runs before the second. The panel reaches Normal without a
        // call of Show.
        Request("late", "2");
        stage.Stage.StepUntil(() => panel.Status == PanelStatus.Normal);
        Assert.Equal(["1late", "2late"], callbacks);
    }

    [Fact]
    public void Panel_loaded_before_the_templates_waits_for_them()
    {
        // The stage from the field has its templates already, so it makes way for one without. It
        // is disposed once more when the test ends.
        stage.Dispose();
        using var early = new PanelStage(withTemplates: false);
        early.Install("bag", PanelStage.Element("image_1", "a"));
        var panel = Request("bag");
        early.Stage.Step(frames: 5);
        Assert.Equal(PanelStatus.ResLoading, panel.Status);
        early.LoadTemplates();
        early.Stage.Step();
        Assert.NotNull(panel.GetImageViewByID("a"));
    }

    [Fact]
    public void Invalid_description_affects_only_the_invalid_elements()
    {
        // Install numbers the elements that lack an elemId, so "bare" gets 0 and "rectless" gets
        // 5. The others cover an element that is its own parent, two that are each other's parent,
        // a repeated id, and a parent 7 that no element has.
        stage.Install(
            "odd",
            "\"customId\": \"bare\", \"elemType\": \"unknown\"",
            "\"elemId\": \"self\", \"parentId\": \"self\", \"customId\": \"self\"",
            "\"elemId\": \"ring1\", \"parentId\": \"ring2\"",
            "\"elemId\": \"ring2\", \"parentId\": \"ring1\", \"customId\": \"ring\"",
            "\"elemId\": \"self\", \"customId\": \"twin\", \"elemType\": \"button_1\"",
            """ "elemType": "text_1", "customId": "rectless", """
                + """ "textCompData": { "isInited": true, "fontSize": 20, "supportEmoji": true } """,
            "\"elemId\": \"last\", \"customId\": \"last\", \"elemType\": \"image_1\", \"parentId\": 7");
        var panel = stage.Open("odd");
        // Seven elements are described, but the second with the id "self" is left out. That was
        // the only button, hence the empty button list below.
        Assert.Equal(6, panel.Elements.Count);
        Assert.All(["bare", "self", "ring", "rectless", "last"], id => Assert.NotNull(panel.GetElement(id)));
        // New ids go on from the elemOrderCount of 7 that PanelStage.Install writes.
        Assert.Equal(["elem_7", "elem_8"], [panel.CreateElemId(), panel.CreateElemId()]);
        Assert.Empty(panel.GetAllButtonView());
        Assert.Contains(stage.Stage.Errors, error => error == "odd下的000()self和000(button_1)twin存在重复ElemId:self.");
        // The record has the type of a style instead of a panel, so the panel never finishes
        // loading.
        stage.InstallRecord("ui/groupconfig/wrong", nameof(StyleContent), "{}");
        var wrong = Request("wrong");
        stage.Stage.Step(frames: 5);
        Assert.Equal(PanelStatus.ResLoading, wrong.Status);
    }

    [Fact]
    public void Full_panel_is_reused_hidden_while_each_cell_gets_its_own_panel()
    {
        stage.Install("bag", PanelStage.Element("button_1", "a"));
        var panel = stage.Open("bag");
        panel.RegistButtonTrigger("a", 130, null);
        Assert.Same(panel, Request("bag"));
        // Open passes no callback, so this one entry comes from the second request, answered at
        // once because the panel is loaded. That request also hides the panel and removes its
        // triggers.
        Assert.Equal(["bag"], callbacks);
        Assert.False(panel.IsPanelShowing);
        Assert.Null(panel.FindViewTriggerByTriggerID("a"));
        panel.Recycle();
        Assert.Same(panel, Request("bag"));

        // Cells get an instance for each request, even while the full panel of the same name is in
        // use.
        var cell = Request("bag", asCell: true, index: 1);
        Assert.NotSame(cell, Request("bag", asCell: true, index: 2));
        stage.Stage.StepUntil(() => callbacks.Count == 4);
        Assert.Equal(["bag", "bag", "bag1", "bag2"], callbacks);
        cell.Recycle();
        Assert.Equal(UIPool.UI_PANEL_POOL_NAME, cell.CacheTransform!.Parent!.Object.Name);
    }

    [Fact]
    public void Recycled_panels_expire_oldest_first()
    {
        stage.Install("cell");
        stage.Install("full");
        UICompInstance[] Take(string name, int count) =>
            [.. Enumerable.Range(0, count).Select(i => Request(name, asCell: name == "cell", index: i))];
        var cells = Take("cell", 90);
        var full = Take("full", 1);
        var young = Take("cell", 3);
        stage.Stage.StepUntil(() => callbacks.Count == 94);
        // Recycled in the order of three cells, the full panel, then the other 87 cells. The sweep
        // destroys the first four and stops at the full panel, which gives the count of 4 below.
        foreach (var panel in cells[..3].Concat(full).Concat(cells[3..])) panel.Recycle();
        stage.Stage.Step(29);
        foreach (var panel in young) panel.Recycle();
        stage.Stage.Step(4);
        // A sweep stops after the first full panel.
        Assert.Equal(4, cells.Concat(full).Count(static panel => panel.Status == PanelStatus.Destoryed));
        // Clears what has expired without the limit of a sweep. The old panels have waited 29 + 4
        // by now and the young ones only 4, so the young ones stay.
        Panels.ClearWhenSwitchingScene(false);
        Assert.All(cells, static panel => Assert.Equal(PanelStatus.Destoryed, panel.Status));
        Assert.All(young, static panel => Assert.Equal(PanelStatus.Recycled, panel.Status));
        // A reset destroys recycled panels whatever their age.
        Panels.Reset();
        Assert.All(young, static panel => Assert.Equal(PanelStatus.Destoryed, panel.Status));
    }

    [Fact]
    public void Panel_destroyed_with_its_parent_is_recreated()
    {
        stage.Install("bag");
        stage.Install("part", PanelStage.Element("image_1", "a"));
        var (bag, part) = (stage.Open("bag"), stage.Open("part", asCell: true));
        // The objects of the part now hang below the bag and are destroyed with it, although the
        // part itself was not. Opening it again must build new objects instead of returning the
        // dead ones from the pool.
        part.SetParent(bag.CacheTransform);
        Panels.DestroyUIPanel(bag);
        part.Recycle();
        stage.Stage.Step();
        var again = stage.Open("part", asCell: true);
        Assert.True(again.GetElement("a")!.Object.Exists());
    }
}
