/*
 * Checks which tutorial step is shown, when its pointer and text box appear, and how progress is
 * agreed with the server. A test builds steps with Step, and Start loads them and delivers the
 * server's list of completed ones. SetTask or Open then changes what the conditions depend on, and
 * Tap and Confirm play the user and the server. Tutorial is a shared instance that moves on as
 * Driver calls it each frame, so the helpers wait some frames before results are read.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Protocol;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>Steps point at the button in the middle of the panel "home", or of the panel "page" above it.</summary>
public sealed class GuideTests : IDisposable
{
    const uint Home = 1, Page = 2;

    readonly PanelStage stage = new();
    readonly List<string> commands = [];

    public GuideTests()
    {
        stage.Install("home", PanelStage.Element("button_1", "button"));
        stage.Install("page", PanelStage.Element("button_1", "button"));
        stage.Install("leftbar", PanelStage.Element("button_1", "close_btn"));
        // The sizes are changed to round numbers on which the expected positions of the text box
        // rest: a box of 200 by 80 and an arrow of 10 by 10. The text is a child of the box,
        // centred in it.
        stage.Install(
            "guide_word_view", PanelStage.Element("image_1", "bg_img").Replace("[100, 50]", "[200, 80]"),
            PanelStage.Element("image_1", "left_arrow").Replace("[100, 50]", "[10, 10]"),
            PanelStage.Element("text_1", "guide_txt", """ "parentId": "0" """));
        stage.Content.LoadEffectTables(
            [new UIFxECont { id = 2084, fx_cn_a = "fx_finger" }, new() { id = 3010, fx_cn_a = "fx_ring" }]);
        // Without this component, stepping the stage would update neither the effects nor the
        // tutorial.
        stage.App.World.Create("tutorial").Add<Driver>();
        Tutorial.Init();
        NotificationManager.Instance.AddCommand(NoticeCommand.GUIDE_COMPLETE, commands.Add);
        stage.Open("home").RegistButtonTrigger("button", ViewTrigger.MAIN_VIEW, null);
    }

    static GuideLogicManager Tutorial => GuideLogicManager.Instance;

    /// <summary>
    /// Looked up anew on each use, since it is null until the tutorial has requested the text box.
    /// </summary>
    static UICompInstance? Box => UICompInstanceManager.Instance.GetUsingUIPanel("guide_word_view");

    public void Dispose() => stage.Dispose();

    /// <param name="state">Of task 1: 2 in progress, 3 reached, 4 finished.</param>
    [Theory]
    [InlineData("[1,1]", 1, false)]
    [InlineData("[1,1]", 3, true)]
    [InlineData("[2,1]", 2, false)]
    [InlineData("[2,1]", 4, true)]
    [InlineData("[3,1]", 3, false)]
    [InlineData("[3,1]", 4, true)]
    [InlineData("[4,1]", 3, true)]
    [InlineData("[5,1]", 2, true)]
    [InlineData("[5,1]", 4, false)]
    [InlineData("[7,1]", 4, false)]
    [InlineData("", 4, false)]
    [InlineData("[1,abc]", 1, true)]
    public void Step_begins_when_its_condition_holds(string condition, int state, bool begins)
    {
        // The first number of a condition selects the kind of check and the second names the task.
        // The rows show that kind 5 holds in progress but not once finished, while 3 needs the
        // finished state. An unreadable task id is reported as 0 and does not stop the step.
        Start(Step(101, begin: condition));
        SetTask(state);
        Assert.Equal(begins, Tutorial.ShowingGuideId == 101);
        Assert.Equal(condition == "[1,abc]" ? ["[引导]未知任务(id:0)"] : [], stage.Stage.Errors);
    }

    [Fact]
    public void Next_group_waits_for_the_servers_confirmation()
    {
        // Step 101 is already complete, so 201 comes first. The 999 matches no step and must do no
        // harm.
        Start([Step(101), Step(201), Step(301)], completed: [101, 999]);
        SetTask(2);
        Assert.Equal((201u, 1), (Tutorial.ShowingGuideId, EffectContent.Playing("fx_finger").Count));
        Tap();
        Assert.Equal((null, 0), (Tutorial.ShowingGuideId, EffectContent.Playing("fx_finger").Count));

        // A refused save is logged and leaves 201 unfinished, so 301 must not begin yet.
        Confirm(201, errCode: 5);
        Assert.Equal(["新手引导进度保存失败(id:201 errCode:5)"], stage.Stage.Errors);
        Assert.Equal((null, false), (Tutorial.ShowingGuideId, Tutorial.CheckGuideFinish(201)));
        // A tap while no step runs must not end the next one.
        Tap();
        Confirm(201);
        Assert.Equal((301u, true), (Tutorial.ShowingGuideId, Tutorial.CheckGuideFinish(201)));

        Tap();
        Confirm(301);
        // The repeated confirmation must not announce the end of the tutorial a second time.
        Confirm(301);
        Assert.Equal([NoticeCommand.GUIDE_COMPLETE], commands);

        // The account's next role gets the whole tutorial.
        Tutorial.Reset(isResetRole: true);
        // An empty message lists no completed steps, so the tutorial starts again at 101.
        Tutorial.OnReceiveGuideInitRsp(0, []);
        SetTask(2);
        Assert.Equal(101u, Tutorial.ShowingGuideId);
    }

    [Fact]
    public void Steps_of_finished_tasks_are_skipped_and_a_step_waits_for_the_one_it_needs()
    {
        var dependent = Step(202, begin: "[3,1]");
        dependent.needGuide = 203;
        // Task 1 is finished, which meets the end condition of 101, so that step is passed over.
        // Step 202 stands before 203 in the table but needs it, so 203 is shown first.
        Start(Step(101, end: "[4,1]"), dependent, Step(203, begin: "[3,1]"));
        SetTask(4);
        Assert.Equal(203u, Tutorial.ShowingGuideId);
        Tap();
        Confirm(203);
        SetTask(4);
        Assert.Equal(202u, Tutorial.ShowingGuideId);
    }

    [Fact]
    public void Only_a_later_step_on_a_higher_panel_takes_the_pointer()
    {
        // With "page" closed, 102 is the first step whose button is visible. Opening the page
        // brings up 104 and not 101, because 101 comes before the current step. The pointer's
        // order is one above its panel: 20 + 1 = 21.
        Start(Step(101, on: Page), Step(102), Step(103), Step(104, on: Page));
        SetTask(2);
        Assert.Equal(102u, Tutorial.ShowingGuideId);
        var page = Open("page", order: 20);
        Assert.Equal((104u, 21), (Tutorial.ShowingGuideId, Tutorial.ShowingOrder));
        page.Recycle();
        Wait(0.1);
        Assert.Equal((102u, 1), (Tutorial.ShowingGuideId, Tutorial.ShowingOrder));
    }

    [Theory]
    [InlineData("[1,2]", true)]
    [InlineData("[1,3]", false)]
    [InlineData("[1]", false)]
    public void Show_condition_limits_a_step_to_a_type_of_map(string condition, bool shows)
    {
        // The map's type is Single, which the second number 2 matches and 3 does not. A condition
        // without a second number hides the step.
        LevelManager.Instance.DupConfig = MapRows.Of(1, EdupTypeECont.Single);
        var step = Step(101);
        step.uiShowCond = condition;
        Start(step);
        SetTask(2);
        Assert.Equal(shows, Tutorial.ShowingGuideId == 101);
    }

    /// <summary>
    /// An id of 0 stands for the back pointer and null for no pointer. SetTask already waits 0.3
    /// seconds, so the readings come after about 2.3 and 3.3 seconds, on either side of the 2.5
    /// delay. A negative delay turns the back pointer off.
    /// </summary>
    [Theory]
    [InlineData(0, 0u, 0u)]
    [InlineData(2.5, null, 0u)]
    [InlineData(-1, null, null)]
    public void Back_pointer_shows_while_the_steps_element_is_hidden(float delay, uint? atFirst, uint? later)
    {
        Open("leftbar", order: 30);
        var step = Step(101, on: Page);
        step.notShowReturn = delay;
        Start(step);
        SetTask(2);
        Wait(2);
        Assert.Equal(atFirst, Tutorial.ShowingGuideId);
        Wait(1);
        Assert.Equal(later, Tutorial.ShowingGuideId);
        Open("page", order: 20);
        Assert.Equal(101u, Tutorial.ShowingGuideId);
    }

    [Fact]
    public void Delayed_pointer_is_dropped_when_it_is_no_longer_due()
    {
        Open("leftbar", order: 30);
        var step = Step(101, on: Page);
        step.notShowReturn = 3;
        step.delayShow = 1;
        Start(step);
        SetTask(2);
        // The page is hidden again after 0.1 seconds, before the pointer's delay of 1 second is
        // over. When that time comes, the button is gone and nothing may be shown.
        Open("page", order: 20).Hide();
        Wait(1);
        Assert.Null(Tutorial.ShowingGuideId);

        // The back pointer's countdown runs out while the step's pointer shows.
        Open("page", order: 20);
        Wait(5);
        Assert.Equal(101u, Tutorial.ShowingGuideId);
    }

    [Fact]
    public void Delayed_pointer_waits_for_a_panel_that_opens_slowly()
    {
        stage.Install(
            "page", PanelStage.Element("image_1", "box"), PanelStage.Element("button_1", "button", """ "parentId": "0" """));
        var step = Step(101, on: Page);
        step.delayShow = 0.3f;
        Start(step);
        SetTask(2);
        var page = UICompInstanceManager.Instance.RequestRes("page", null, needSelfCanvas: true);
        page.Show();
        // One frame of 0.4 seconds is longer than the whole delay of 0.3, so the delay can run out
        // before the panel has loaded. The finger must still end up on the nested button.
        stage.Stage.Step(seconds: 0.4, frames: 9);
        var finger = Assert.Single(EffectContent.Playing("fx_finger"));
        Assert.Equal(page.GetElement("button")!.Transform.Position.Xy(), finger.Position.Xy());
    }

    /// <summary>
    /// The direction names the side of the box that faces the button, so Left puts the box on the
    /// right. The distance is half of both sizes plus 10: 50 + 100 + 10 = 160 across and 25 + 40 +
    /// 10 = 75 up or down.
    /// </summary>
    [Theory]
    [InlineData(GuideTextDirection.Left, 520, 640)]
    [InlineData(GuideTextDirection.Right, 200, 640)]
    [InlineData(GuideTextDirection.Up, 360, 715)]
    [InlineData(GuideTextDirection.Down, 360, 565)]
    public void Text_box_is_placed_beside_the_element(GuideTextDirection direction, float x, float y)
    {
        var step = Step(101);
        step.word = 1;
        step.pointerDirection = (uint)direction;
        Start(step);
        SetTask(2);
        var position = Box!.GetElement("bg_img")!.Transform.Position;
        Assert.Equal((true, x, y), (Box.IsPanelShowing, position.X, position.Y));
        Assert.Equal(direction == GuideTextDirection.Left, Box.GetElement("left_arrow")!.IsElemShowing);
    }

    [Fact]
    public void Text_appears_together_with_its_box()
    {
        Start(Step(101));
        Assert.True(Tutorial.ShowGuide(new GuideShowInfo(Home, 1, word: 1, 1)));
        var shown = 0;
        for (var frame = 0; frame < 30; frame++)
        {
            stage.Stage.Step();
            // An x below 720 means the box is on the screen; until then it may be missing or moved
            // away.
            if (Box?.GetElement("bg_img") is not { Transform.Position: { X: < 720 } position }) continue;
            Assert.Equal(position, Box.GetElement("guide_txt")!.Transform.Position);
            shown++;
        }
        // Guards against passing without a single comparison, should the box never appear.
        Assert.NotEqual(0, shown);
    }

    [Fact]
    public void Text_box_that_is_cleared_while_it_loads_stays_hidden()
    {
        Start(Step(101));
        Assert.True(Tutorial.ShowGuide(new GuideShowInfo(Home, 1, word: 1, 1)));
        // No frame has passed since the request, so the box finishes loading after it was cleared
        // and must not show itself then.
        Tutorial.ClearGuide();
        Wait(0.3);
        Assert.Equal((true, false), (Box!.IsLoaded, Box.IsPanelShowing));
    }

    /// <summary>
    /// By default a step begins with task 1 in progress, points at the home button and has the back
    /// pointer turned off.
    /// </summary>
    static GuideECont Step(uint id, string begin = "[1,1]", string end = "[0]", uint on = Home) => new()
    {
        id = id,
        guideType = 1,
        triggerCond = begin,
        finishCond = end,
        uiNameId = on,
        pointerTypeId = 1,
        notShowReturn = -1,
    };

    void Start(params GuideECont[] steps) => Start(steps, completed: []);

    void Start(GuideECont[] steps, int[] completed)
    {
        var (table, start) = (new GuideECont_Assemble(), new GuideInitRsp());
        table.guideEContList.AddRange(steps);
        start.guideComplete.AddRange(completed);
        var names = new GuideUINameECont_Assemble
        {
            guideUINameEContList =
            {
                new() { id = Home, uiName = "[home,button]" },
                new() { id = Page, uiName = "[page,button]" },
            },
        };
        var styles = new GuidePointTypeECont_Assemble { guidePointTypeEContList = { new() { id = 1, pointerType = "[1]" } } };
        stage.Content.LoadTables(GuideTable.LoadData, names, styles, table);
        // The tables must be loaded first, because the server's answer refers to steps by id.
        Tutorial.OnReceiveGuideInitRsp(0, MessageCodec.Encode(start));
    }

    void SetTask(int state)
    {
        // A finished task moves from the current list to the finished one, and only this state
        // posts the command.
        TaskManager.Instance.SetFinishList(state == 4 ? [1] : []);
        TaskManager.Instance.ResetList(state == 4 ? [] : [new TaskItem { taskID = 1, taskState = state }]);
        if (state == 4) NotificationManager.Instance.PostCommand(NoticeCommand.FINISH_TASK);
        Wait(0.3);
    }

    void Confirm(int step, int errCode = 0)
    {
        Tutorial.OnReceiveGuideCompleteRsp(0, MessageCodec.Encode(new GuideCompleteRsp { guideId = step, errCode = errCode }));
        Wait(0.1);
    }

    UICompInstance Open(string name, int order)
    {
        var panel = stage.Open(name, show: false);
        // The order is set before the panel is shown, so the tutorial never compares it with a
        // wrong one.
        panel.SetCanvasSortingOrder(order);
        panel.Show();
        Wait(0.1);
        return panel;
    }

    void Tap()
    {
        stage.Press(360, 640);
        stage.Release(360, 640);
    }

    /// <summary>
    /// Converts seconds to frames at 60 per second, dropping any fraction: 0.1 gives 6 frames.
    /// </summary>
    void Wait(double seconds) => stage.Stage.Step(frames: (int)(seconds * 60));

    sealed class Driver : Component
    {
        protected override void OnLateUpdate()
        {
            EffectManager.Instance.Update();
            Tutorial.LateUpdate();
        }
    }
}
