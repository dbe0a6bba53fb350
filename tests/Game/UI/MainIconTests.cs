/*
 * Tests the row of function icons that MainIconManager lays out in the upper right corner. xUnit
 * creates a new instance for each test case, so the constructor starts a fresh PanelStage,
 * installs a small panel and made-up tables, records two kinds of notification in posted, sets the
 * map and only then starts the bar. Tests open and close functions through Change, which also runs
 * enough frames for the icons to settle, and then compare Layout, the texts or posted with what
 * they expect.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>The upper right area has three slots, at x = -100, -200 and -300. A function's id is its position id.</summary>
public sealed class MainIconTests : IDisposable
{
    /// <summary>
    /// SameAs103 is function 3 sharing the position id of 103. Each of the other three names refers
    /// to the one column in LoadTables that sets its row apart.
    /// </summary>
    const int Locked = 104, Shaking = 106, Shining = 107, SameAs103 = 3;
    /// <summary>
    /// LoadTables gives each map a menu value of id - 1, so these are 0, 1 and 2, and the bar
    /// reacts differently to each.
    /// </summary>
    const int Valley = 1, Cave = 2, Login = 3;

    readonly PanelStage stage = new();
    readonly List<string> posted = [];

    public MainIconTests()
    {
        // Parent "2" is the index that PanelStage.Install gives to btn_demo_bg, the third element.
        // An element inserted before it would leave the children under the wrong parent.
        string Child(string type, string id, string part) => PanelStage.Element(type, id, part + """, "parentId": "2" """);
        stage.Install(
            MainIconManager.MAIN_ICON_PANEL, PanelStage.Element("button_1", "btn_right_switch"),
            PanelStage.Element("image_1", "img_right_switch"), PanelStage.Element("button_1", "btn_demo_bg"),
            Child("image_1", "img_icon", PanelStage.Image), Child("text_1", "txt_name", PanelStage.Text),
            Child("text_1", "txt_time", PanelStage.Text));
        stage.Content.Install("ui/texture/rtex_main.bndl", ("rtex_main", "texture", stage.Content.Texture()));
        LoadTables();
        App.Current.TargetFrameRate = 60;
        foreach (var id in new[] { ENotificationInfo.TryOpenFuncView, ENotificationInfo.FuncTimeUp })
        {
            // Repeats are kept, so comparing the whole list also shows that a notification came
            // only once.
            Bus.AddMessage(id, (_, function) => posted.Add($"{id} {function}"));
        }
        LevelManager.Instance.CurrentDupID = Valley;
        Start();
    }

    static MainIconManager Bar => MainIconManager.Instance;

    static NotificationManager Bus => NotificationManager.Instance;

    /// <summary>
    /// NowTime is in milliseconds; SetFuncTime gets its end times in whole seconds.
    /// </summary>
    static long Now => TimeManager.Instance.NowTime / 1000;

    /// <summary>The visible icons as "function@x", from the first slot on.</summary>
    static string Layout => string.Join(' ', MainIconTable.funcIdList
        .Where(static id => Bar.GetFuncElem(id) is { IsActuallyShowing: true })
        .Select(static id => (Id: id, X: Bar.GetFuncElem(id)!.Transform.Position.X - 720))
        .OrderByDescending(static icon => icon.X).Select(static icon => $"{icon.Id}@{icon.X:F0}"));

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The order of opening does not matter: the lower position id gets the earlier slot, and in
    /// the tie of 3 and 103 function 3 goes first. With 101, 103, 104 and 105 open, 105 finds no
    /// slot left. 250 and 450 have rows but do not appear here, and 999 has no row.
    /// </summary>
    [Theory]
    [InlineData(new[] { 105, 101, 103 }, "101@-100 103@-200 105@-300")]
    [InlineData(new[] { 103, 105, SameAs103 }, "3@-100 103@-200 105@-300")]
    [InlineData(new[] { 103, 104, 105, 101 }, "101@-100 103@-200 104@-300")]
    [InlineData(new[] { 101, 103, 104, 105 }, "101@-100 103@-200 104@-300")]
    [InlineData(new[] { 101, 103, 105, -101 }, "103@-100 105@-200")]
    [InlineData(new[] { 101, -101, 105, 105, -103 }, "105@-100")]
    [InlineData(new[] { 450, 250, 999 }, "")]
    public void Icons_fill_the_slots_in_order(int[] changes, string layout)
    {
        Change(changes);
        Assert.Equal(layout, Layout);
    }

    [Fact]
    public void Icon_slides_in_equal_steps_and_is_clicked_where_it_ends()
    {
        // The second icon reuses the elements of the first.
        Change(105, -105);
        // Set directly, because Change would run 20 frames and finish the slide.
        FuncManager.Instance.SetClientFuncState(101, true);
        stage.Stage.Step(frames: 4);
        // The way from hidePosX 100 to the slot at -100 takes ten steps of 20. After 4 frames the
        // icon is at 100 - 80 = 20, with 6 frames left.
        Assert.Equal(("101@20", 6, false), (Layout, Bar.GetFuncElemUpdateLeftFrame(101), Bar.IsUpdateLeftFrameZero()));
        Change(103);

        // On a 720 x 1280 screen with y pointing up, the first slot is at (720 - 100, 1280 - 100)
        // and the second at (520, 1180).
        Tap(620, 1180);
        // Released over another icon, this press counts as no click. The later tap on 103 is
        // ignored because a full screen panel is open.
        stage.Press(620, 1180);
        stage.Release(520, 1180);
        Bus.PostCommand(NoticeCommand.FULL_SCREEN_UI_OPEN);
        Tap(520, 1180);
        Assert.Equal(["TryOpenFuncView 101"], posted);
    }

    [Fact]
    public void Folding_leaves_the_locked_icon_and_moves_the_red_dot_to_the_switch()
    {
        // The icon does not exist yet, so the count has to be kept until it opens.
        Bar.SetFuncRedCount(101, 2, 7);
        Change(101, Locked);
        Assert.Contains("7", TextsOf(101));

        // The switch is an element centred on the screen, which puts it at (360, 640).
        Tap(360, 640);
        Change();
        Assert.Equal(("104@-100", 315, true), (Layout, MathF.Round(Angle(Element("img_right_switch"))), SwitchHasDot()));
        // The locked icon has moved up into the first slot and takes this tap. The second slot is
        // empty, so the next tap posts nothing.
        Tap(620, 1180);
        Tap(520, 1180);
        Assert.Equal(["TryOpenFuncView 104"], posted);

        Tap(360, 640);
        Change();
        Assert.Equal(("101@-100 104@-200", false), (Layout, SwitchHasDot()));

        static bool SwitchHasDot() => Element("btn_right_switch").Object.GetAll<Image>()
            .Any(static dot => dot is { Object.Name: "img_red", Enabled: true });
    }

    [Fact]
    public void Bar_follows_the_map_and_folds_again_by_itself()
    {
        Change(101, Shining);
        Assert.Single(Effects());
        // Cave hides both icons, and the effect of 107 has to go with its icon.
        Enter(Cave);
        Assert.Equal(("", 0), (Layout, Effects().Count()));

        // The constant is 2, so the bar folds on the third tick.
        stage.Stage.StepUntil(() => App.Current.Clock.Frame % 60 == 1);
        // Counted from frame 1 of a 60-frame round, 170 frames lead to 171, before the third tick
        // at 180. Another 25 lead to 196, leaving time to slide out.
        Bar.SwitchRightStatus(true);
        stage.Stage.Step(frames: 170);
        Assert.Equal("101@-100 107@-200", Layout);
        stage.Stage.Step(frames: 25);
        Assert.Equal("", Layout);

        // On Login the bar stays hidden even when a full screen panel closes.
        Enter(Login);
        Bus.PostCommand(NoticeCommand.FULL_SCREEN_UI_ClOSE);
        Assert.False(Element("btn_right_switch").IsActuallyShowing);
        Enter(Valley);
        Assert.Equal("101@-100 107@-200", Layout);

        static IEnumerable<Renderer> Effects() => App.Current.World.Find(EffectManager.MAINUI_EFFECT_ROOT_NAME)!
            .GetAll<Renderer>().Where(static renderer => renderer.Enabled && renderer.Object.ActiveInHierarchy);
    }

    [Fact]
    public void Special_icon_shakes_for_nine_frames_in_101()
    {
        Change(Shaking);
        var angles = Enumerable.Range(0, 101).Select(_ =>
        {
            stage.Stage.Step();
            return MathF.Round(Angle(Element($"btn_demo_icon@{Shaking}")));
        });
        // Angle returns 0 to 360, so 340 is a tilt of -20. Frames at rest are filtered out, which
        // leaves the swings -20, -10, -5, then 20, 10, 5, then -10, -5, 5.
        Assert.Equal([340, 350, 355, 20, 10, 5, 350, 355, 5], angles.Where(static angle => angle != 0).ToArray());
    }

    /// <summary>
    /// Type 0 counts down. Type 1 shows the opening time, as in 12:00 plus two hours, but counts
    /// down when only 1800 seconds are left or when the opening falls on the next day, as in 23:00
    /// plus two hours.
    /// </summary>
    [Theory]
    [InlineData(0, 12, 3700, "01:01:39")]
    [InlineData(1, 12, 7200, "14:00")]
    [InlineData(1, 12, 1800, "29:59")]
    [InlineData(1, 23, 7200, "01:59:59")]
    public void Timer_shows_a_countdown_or_the_opening_time(int type, int hour, int seconds, string text)
    {
        stage.Stage.StepUntil(() => App.Current.Clock.Frame % 60 == 1);
        // Makes the local time exactly the given hour. At 50000 seconds into the UTC day, hour 12
        // gives 43200 - 50000 = -6800.
        TimeManager.TimeZone = (hour * 3600) - (Now % 86400);
        Bar.SetFuncTime(101, [type, (int)Now + seconds]);
        FuncManager.Instance.SetClientFuncState(101, true);
        // One second passes first, then 60 frames without any time include the tick that writes
        // the text. So 3700 seconds read as 3699, or 01:01:39.
        stage.Stage.Step(seconds: 1);
        stage.Stage.Step(seconds: 0, frames: 60);
        Assert.Equal([text], TextsOf(101));
    }

    [Fact]
    public void Timer_reports_its_end_once()
    {
        Change(101);
        Bar.SetFuncTime(101, [0, (int)Now + 1]);
        // A list without an end time must not cancel the timer that is already running.
        Bar.SetFuncTime(101, [0]);
        stage.Stage.Step(frames: 300);
        Assert.Equal(["FuncTimeUp 101"], posted);
        Assert.Empty(TextsOf(101));
    }

    [Fact]
    public void Name_set_early_applies_to_each_new_icon_until_a_reset()
    {
        Bar.SetFuncName(101, "Sack");
        // All four changes happen before the first frame, so 101 is closed and reopened at once
        // and its second icon must get the name too.
        Change(101, -101, 103, 101);
        Assert.Equal(["Sack"], TextsOf(101));

        Bar.Reset();
        // -1 means that the function has no icon.
        Assert.Equal(-1, Bar.GetFuncElemUpdateLeftFrame(101));
        Start();
        // The icons return without being opened again, since Reset clears the bar and its names
        // but not the open functions.
        Assert.Equal("101@-100 103@-200", Layout);
        Assert.Empty(TextsOf(101));
    }

    static UIComponent Element(string id) => UICompInstanceManager.Instance.GetUIElement(MainIconManager.MAIN_ICON_PANEL, id)!;

    static float Angle(UIComponent element) => (element.Transform.Euler.Z + 360) % 360;

    /// <summary>
    /// Except drops empty texts and also merges equal ones.
    /// </summary>
    static string[] TextsOf(uint function) =>
        [.. Bar.GetFuncElem(function)!.Object.GetAll<Text>().Select(static text => text.Content).Except([""])];

    void LoadTables()
    {
        var (icons, slots) = (new MainIconECont_Assemble(), new MainPosECont_Assemble());
        icons.mainIconEContList.AddRange(((uint[])[101, 103, Locked, 105, Shaking, Shining, SameAs103, 250, 450]).Select(id =>
            new MainIconECont
            {
                id = id,
                posId = id == SameAs103 ? 103 : id,
                isLock = id == Locked ? 1 : 0,
                special = id == Shaking ? 1 : 0,
                effectId = id == Shining ? 1 : 0,
            }));
        // Positions count from the right edge, so a hidden icon waits 100 beyond the screen.
        slots.mainPosEContList.AddRange(Enumerable.Range(1, 3).Select(static i =>
            new MainPosECont { id = (uint)(99 + i), showPosX = -100 * i, showPosY = -100, hidePosX = 100, hidePosY = -100 }));
        var maps = new DupConfigEContCS_Assemble();
        maps.dupConfigEContCSList.AddRange(((uint[])[Valley, Cave, Login]).Select(static id =>
            MapRows.Of(id, EdupTypeECont.Outdoor, row => row.menu = id - 1)));
        var content = stage.Content;
        content.LoadTables(MainIconTable.LoadData, icons, slots);
        content.LoadTables(DupTable.LoadData, maps, new DupWeatherECont_Assemble());
        var foldDelay = new ConstECont { id = 8001, content = "2" };
        content.LoadTables(ConstTable.LoadData, new ConstECont_Assemble { constEContList = { foldDelay } });
        content.LoadEffectTables([new UIFxECont { id = 1, fx_cn_a = "fx_shine" }]);
    }

    void Start()
    {
        Bus.PostCommand(NoticeCommand.MAINICON_INIT_FISHION);
        Change();
    }

    void Enter(int map)
    {
        // The map changes before the command is posted, so that its handlers already find the new
        // one.
        LevelManager.Instance.CurrentDupID = map;
        Bus.PostCommand(NoticeCommand.EnterLoading);
        Change();
    }

    /// <summary>Opens the positive function ids and closes the negative ones, then lets the icons settle.</summary>
    void Change(params int[] functions)
    {
        foreach (var id in functions) FuncManager.Instance.SetClientFuncState(Math.Abs(id), id > 0);
        for (var i = 0; i < 20; i++)
        {
            // PanelStage updates only the input and UI managers, so effects need a call of their
            // own. Twenty rounds are twice the length of a slide.
            EffectManager.Instance.Update();
            stage.Stage.Step();
        }
    }

    void Tap(float x, float y)
    {
        stage.Press(x, y);
        stage.Release(x, y);
    }
}
