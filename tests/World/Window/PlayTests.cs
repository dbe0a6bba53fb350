/*
 * Plays through sign-in, role creation, the home screen and its panels as a user would, with
 * clicks and keys sent to a real window. Start opens the game and returns once the login view can
 * be used; Register, CreateRoleAndEnter and Enter then lead step by step into the world. Results
 * are read from the open panels and the client's managers, and StepUntil bridges the frames until
 * a reply or a loading screen is done. Tests share no state, as each has its own TestDesktop,
 * while two starts on one desktop show what is remembered.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Headless;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>End-to-end tests of the sample world, with a real server process, window, mouse and keyboard.</summary>
[Collection(nameof(GameWindow))]
public sealed class PlayTests
{
    /// <summary>
    /// The second argument is the name of server_2 in that language. It is checked after the
    /// restart, to show that the choice was stored.
    /// </summary>
    [Theory]
    [InlineData(DeviceLanguage.English, "Tidewatch")]
    [InlineData(DeviceLanguage.ChineseSimplified, "观潮")]
    public void User_signs_in_and_plays(DeviceLanguage language, string secondServer)
    {
        using var desktop = new TestDesktop();
        using (var game = Start(desktop, language))
        {
            game.SaveScreenshot("login");
            game.Click("login_view", "server");
            game.WaitForPanel("server_view");
            game.SaveScreenshot("servers");
            game.Click("server_view", "server_2");
            Register(game);

            game.WaitForPanel("create_view");
            game.Click("create_view", "career_2");
            game.Click("create_view", "dice");
            // The wait is needed before the next check, because All is true for an empty name.
            game.StepUntil(() => Panels.Read("create_view", "nick") != "");
            Assert.Equal(language == DeviceLanguage.English, Panels.Read("create_view", "nick").All(char.IsAscii));
            game.SaveScreenshot("role-creation");
            game.Click("create_view", "create");
            game.WaitForPanel("role_view");
            game.SaveScreenshot("roles");
            game.Click("role_view", "delete");
            game.WaitForPanel("msg_tip");
            game.SaveScreenshot("message-box");
            // Cancelled, so that the role is still there to enter with.
            game.Click("msg_tip", "cancel_btn");
            Enter(game);
            game.SaveScreenshot("home");

            ExerciseBag(game);
            ExerciseRanking(game);
            Chat(game);
            game.ClickIcon("settings");
            game.WaitForPanel("settings_view");
            // These two clicks produce the values expected after the restart: music volume 0.9 and
            // titles 0.
            game.Click("settings_view", "less_music");
            game.Click("settings_view", "check_titles");
            game.SaveScreenshot("settings");
            Reconnect(game);
            game.Click("settings_view", "leave");
            game.WaitForPanel("login_view");
            Assert.False(NetworkManager.Instance.IsConnect);
            AssertCleanLogs(game, desktop.Server);
        }
        // The next start remembers everything.
        using (var game = Start(desktop, language))
        {
            Assert.Equal((0.9f, 0), (GameSetting.GetBGMVolume(), GameSetting.GetShowTitle()));
            Assert.Equal("Mira", Panels.Read("login_view", "account"));
            game.StepUntil(() => Panels.Read("login_view", "server").EndsWith(secondServer));
        }
    }

    /// <summary>
    /// Creates a swordsman and a caster, deletes the swordsman, and then leaves the world by both
    /// routes, twice. At each stop the figure before the camera must match the panel and the
    /// selected career, with no figure left over from an earlier stop.
    /// </summary>
    [Fact]
    public void Terrace_shows_the_right_figure_after_each_change_and_return()
    {
        using var desktop = new TestDesktop();
        using var game = Start(desktop);
        SignIn("register");
        WaitForFigure(game, "create_view", EActorType.Story, 1);
        WatchStory(game, "swordsman");
        Create("Aldric", career: 1);
        game.SaveScreenshot("roles-swordsman");
        game.Click("role_view", "slot_2");
        game.WaitForPanel("create_view");
        game.Click("create_view", "career_2");
        WaitForFigure(game, "create_view", EActorType.Story, 2);
        WatchStory(game, "caster");
        Create("Mei", career: 2);
        game.SaveScreenshot("roles-two");

        // The caster moves up into the deleted swordsman's slot.
        game.Click("role_view", "slot_1");
        // Makes sure that the selection has moved to the swordsman before deleting, or the caster
        // created last could be the one to go.
        WaitForFigure(game, "role_view", EActorType.LoginActor, 1);
        game.Click("role_view", "delete");
        game.WaitForPanel("msg_tip");
        game.Click("msg_tip", "ok_btn");
        // The second round starts from a state that was itself reached by returning. "change_role"
        // leads straight back to the roles, while "leave" ends at the login view and needs a new
        // sign-in.
        for (var round = 0; round < 2; round++)
        {
            EnterAndLeave("change_role");
            EnterAndLeave("leave");
            // The login view shows the career 1 story figure again, although the one remaining
            // role is a caster.
            WaitForFigure(game, "login_view", EActorType.Story, 1);
            SignIn("sign_in");
        }
        WaitForFigure(game, "role_view", EActorType.LoginActor, 2);
        game.SaveScreenshot("roles-returned");
        AssertCleanLogs(game, desktop.Server);

        void SignIn(string button)
        {
            // After a return the account can already be filled in, whereas the password is typed
            // each time.
            if (Panels.Read("login_view", "account") == "") game.TypeInto("login_view", "account", "Mira");
            game.TypeInto("login_view", "password", "open sesame");
            game.Click("login_view", button);
        }

        void Create(string nick, int career)
        {
            game.TypeInto("create_view", "nick", nick);
            game.Click("create_view", "create");
            // The same career is expected, but now as a LoginActor instead of the Story figure of
            // the creation view.
            WaitForFigure(game, "role_view", EActorType.LoginActor, career);
        }

        void EnterAndLeave(string button)
        {
            WaitForFigure(game, "role_view", EActorType.LoginActor, 2);
            Enter(game);
            game.ClickIcon("settings");
            game.WaitForPanel("settings_view");
            game.Click("settings_view", button);
        }
    }

    [Fact]
    public void Click_on_the_big_map_leads_to_the_village()
    {
        using var desktop = new TestDesktop();
        using var game = Start(desktop);
        Register(game);
        CreateRoleAndEnter(game);
        game.ClickIcon("map");
        game.WaitForPanel("big_map");
        game.SaveScreenshot("big-map");
        game.Click("big_map", "place_1");
        // The player needs many frames to get there; arriving means being less than 6 units from
        // the position of mission 30.
        game.StepUntil(() => (ActorManager.Instance.Player!.Pos - StaticModuleFunc.GetMissionPos(30)).Length() < 6);
        AssertCleanLogs(game, desktop.Server);
    }

    [Fact]
    public void Language_can_be_changed_and_is_remembered()
    {
        using var desktop = new TestDesktop();
        using (var game = Start(desktop, DeviceLanguage.Korean))
        {
            // A Korean device gets English texts. Panel texts and GameTips are both checked, so
            // neither may miss the choice of language.
            Assert.Equal(("Sign In", "Notice"), (Panels.Read("login_view", "sign_in"), GameTips.Tip_Title));
            game.TypeInto("login_view", "account", "Mira");
            game.Click("login_view", "language_chinese");
            game.WaitForPanel("login_view");
            // The hint is taken as the first Text within the field, so this depends on the order
            // of the field's children.
            var hint = Panels.Element("login_view", "password")!.Object.GetAll<Text>()[0];
            Assert.Equal(("登录", "密码"), (Panels.Read("login_view", "sign_in"), hint.Content));
            game.SaveScreenshot("login-switched");
            game.TypeInto("login_view", "password", "open sesame");
            game.Click("login_view", "register");
            CreateRoleAndEnter(game);
            game.ClickIcon("settings");
            game.WaitForPanel("settings_view");
            game.Click("settings_view", "language_english");
            game.WaitForPanel("settings_view");
            game.SaveScreenshot("settings-switched");
            Assert.Equal(("Music", "Bag"), (Panels.Read("settings_view", "label_music"), Icons.Caption("bag")));
            AssertCleanLogs(game, desktop.Server);
        }
        // The device now asks for Chinese, yet English is expected: the last language picked in
        // the settings outranks the device's.
        using (Start(desktop, DeviceLanguage.ChineseTraditional))
        {
            Assert.Equal(("Sign In", "Notice"), (Panels.Read("login_view", "sign_in"), GameTips.Tip_Title));
        }
    }

    [Fact]
    public void Tab_moves_to_the_password_and_Enter_submits()
    {
        using var desktop = new TestDesktop();
        using var game = Start(desktop);
        game.TypeInto("login_view", "account", "Mira");
        // All keys arrive within one frame.
        game.Input.Press("Tab");
        game.Input.Type("open sesame");
        game.Input.Press("Return");
        // Nobody has registered yet, so submitting is refused. That leaves the login view open
        // with both fields still readable.
        game.StepUntil(() => Panels.Read("login_view", "notice").StartsWith("Wrong account"));
        // Had Tab taken effect too late, the password would have ended up in the account field.
        Assert.Equal("Mira", Panels.Read("login_view", "account"));
        Assert.Equal("open sesame", Panels.Read("login_view", "password"));
        game.SaveScreenshot("login-refused");
        game.Click("login_view", "register");
        CreateRoleAndEnter(game);
        game.ClickIcon("chat");
        game.WaitForPanel("chat_view");
        game.TypeInto("chat_view", "input", "one");
        // The first Return sends "one". The letters that follow are typed without another click,
        // so the input must keep the focus after sending.
        game.Input.Press("Return", "t", "w", "o", "Return");
        game.StepUntil(() => Panels.Read("chat_view", "lines/2/words") == "two");
        AssertCleanLogs(game, desktop.Server);
    }

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(480, 1040)]
    public void All_panels_fit_at_other_window_sizes(int width, int height)
    {
        using var desktop = new TestDesktop(width, height);
        using var game = Start(desktop);
        AssertFits("login_view");
        Register(game);
        game.WaitForPanel("create_view");
        AssertFits("create_view");
        game.Click("create_view", "dice");
        game.StepUntil(() => Panels.Read("create_view", "nick") != "");
        game.Click("create_view", "create");
        game.WaitForPanel("role_view");
        AssertFits("role_view");
        Enter(game);
        AssertFits(Icons.Panel);
        // Relies on naming: an icon "bag" opens the panel "bag_view", which has a "close" button.
        // A subject added here must follow the same pattern.
        foreach (var subject in new[] { "bag", "ranking", "chat", "settings" })
        {
            game.ClickIcon(subject);
            game.WaitForPanel($"{subject}_view");
            AssertFits($"{subject}_view");
            game.Click($"{subject}_view", "close");
        }
        AssertCleanLogs(game, desktop.Server);

        void AssertFits(string panel)
        {
            game.SaveScreenshot($"{panel}-{width}x{height}");
            // Allows one pixel beyond each edge for rounding: at a width of 480, x may run from -1
            // to 481.
            var screen = new Rect(-1, -1, width + 2, height + 2);
            var elements = Panels.Find(panel)!.Elements;
            // The pattern binds before the &&, so hidden buttons are skipped just like hidden
            // input fields.
            var used = elements.Where(element => element is ButtonView or InputFieldView && element.IsActuallyShowing);
            Assert.All(used, element => Assert.True(IsIn(screen, element.GetRect(true)), element.CustomID));
        }

        // Two opposite corners are enough for upright rectangles.
        static bool IsIn(Rect screen, Rect area) => screen.Contains(area.Min) && screen.Contains(area.Max);
    }

    /// <summary>
    /// Uses the same account and password as SignIn. AssertCleanLogs searches the logs for a word
    /// of this password, so a change here must be made there too, or that check no longer proves
    /// anything.
    /// </summary>
    static void Register(GameWindow game)
    {
        game.TypeInto("login_view", "account", "Mira");
        game.TypeInto("login_view", "password", "open sesame");
        game.Click("login_view", "register");
    }

    static void CreateRoleAndEnter(GameWindow game)
    {
        game.WaitForPanel("create_view");
        game.TypeInto("create_view", "nick", "Willowweaver");
        // Submits with the keyboard, where the other tests click "create".
        game.Input.Press("Return");
        game.WaitForPanel("role_view");
        game.SaveScreenshot("roles-long-name");
        Enter(game);
    }

    static void Enter(GameWindow game)
    {
        game.Click("role_view", "enter");
        // The player can exist while the loading screen still covers the window, so both
        // conditions must hold before the home view is used.
        game.StepUntil(() => ActorManager.Instance.Player != null && !MainUpdate.Instance.IsShowLoading());
        game.WaitForPanel("home_view");
    }

    /// <summary>Waits until the camera sees exactly one figure: a role or a story actor of this career.</summary>
    static void WaitForFigure(GameWindow game, string panel, EActorType type, int career)
    {
        // The list pattern matches just when a single Story or LoginActor figure stands within 1
        // unit of the world's origin and its entity is built. With none or two, for example while
        // one replaces the other, the wait goes on.
        game.StepUntil(() => Panels.IsOpen(panel) && !MainUpdate.Instance.IsShowLoading()
            && ActorManager.Instance.GetActorsByType(EActorType.Story)
                .Concat(ActorManager.Instance.GetActorsByType(EActorType.LoginActor))
                .Where(static actor => actor.Pos.Length() < 1).ToList() is [{ IsEntityCreated: true } figure]
            && (figure.ActData.ActorType, figure.ActData.TypeID) == (type, career));
        Assert.NotNull(CamManager.Instance.MainCam!.Transform.Parent);
    }

    static void WatchStory(GameWindow game, string name)
    {
        // The start time is taken before waiting for the story state, so the moments below count
        // from this call and not from the first frame of the animation.
        var (start, figure) = (game.App.Clock.Time, ActorManager.Instance.LastStoryActor!);
        game.StepUntil(() => figure.ActStateControl!.currentState == ECharactorStateECont.StoryState);
        foreach (var tenths in new[] { 2, 8, 15, 46 })
        {
            // Waits for what is left until a fixed moment, so time spent on screenshots doesn't
            // add up. If the clock stands at 0.3 after the first one, the wait for 0.8 is 0.5.
            game.Wait(start + (tenths / 10f) - game.App.Clock.Time);
            game.SaveScreenshot($"story-{name}-{tenths}");
        }
        // By 4.6 seconds the story must be over and the figure idle again.
        Assert.Equal(ECharactorStateECont.IdleState, figure.ActStateControl!.currentState);
    }

    static void ExerciseBag(GameWindow game)
    {
        game.ClickIcon("bag");
        game.WaitForPanel("bag_view");
        game.SaveScreenshot("bag");
        // The steps here build on each other: using the item in slot 7 brings the coins to 288,
        // and selling empties slot 6, which sorting then fills with a stack of 2. Changing the
        // sample bag or the order changes these numbers.
        game.Click("bag_view", "slots/7/slot");
        game.WaitForPanel("item_view");
        game.SaveScreenshot("item");
        game.Click("item_view", "use");
        game.StepUntil(() => Panels.Read("bag_view", "coins") == "288");
        // After sorting, the next item fills the empty slot.
        game.Click("bag_view", "slots/6/slot");
        game.WaitForPanel("item_view");
        game.Click("item_view", "sell");
        game.WaitForPanel("msg_tip");
        game.SaveScreenshot("bag-sale");
        game.Click("msg_tip", "ok_btn");
        game.StepUntil(() => Panels.Read("bag_view", "slots/6/count") == "");
        game.Click("bag_view", "sort");
        game.StepUntil(() => Panels.Read("bag_view", "slots/6/count") == "2");
        game.SaveScreenshot("bag-sorted");
        game.Click("bag_view", "slots/1/slot");
        game.WaitForPanel("item_view");
        // Puts the item into the chat, where Chat later expects its link in the first line.
        // ExerciseBag therefore has to run before Chat.
        game.Click("item_view", "boast");
        var start = ActorManager.Instance.Player!.Pos;
        // The first click closes the bag, so the second one lands where the panel was. It must not
        // reach the ground and send the player walking.
        game.DoubleClick("bag_view", "close");
        Assert.Equal(start, ActorManager.Instance.Player!.Pos);
    }

    static void ExerciseRanking(GameWindow game)
    {
        game.ClickIcon("ranking");
        game.WaitForPanel("ranking_view");
        game.StepUntil(() => Panels.Read("ranking_view", "rows/1/nick") != "");
        game.SaveScreenshot("ranking");
        // Dragging row 9 up to row 2 scrolls the list. Row 15 has to be filled by this, which
        // shows that further entries follow while scrolling.
        game.Drag("ranking_view", "rows/9/row", "rows/2/row");
        game.StepUntil(() => Panels.Read("ranking_view", "rows/15/nick") != "");
        game.SaveScreenshot("ranking-scrolled");
        game.Click("ranking_view", "close");
    }

    static void Chat(GameWindow game)
    {
        game.ClickIcon("chat");
        game.WaitForPanel("chat_view");
        // linkX is the distance from the left edge of the line at which the click hits the item's
        // link. It differs because the text before the link has another width in each language.
        var (item, linkX, emoji) = MultiLanguageManager.Instance.IsChinese() ? ("青锋剑", 120, "微笑") : ("Azure Edge", 210, "smile");
        Assert.Contains($"#{item}#1001]", Panels.Read("chat_view", "lines/1/words"));
        game.Click("chat_view", "lines/1/words", fromLeft: linkX);
        game.WaitForPanel("item_view");
        game.Click("item_view", "close");
        game.TypeInto("chat_view", "input", "大家好");
        game.Click("chat_view", "emoji_1");
        // The emoji button appends the emoji's name in brackets, so with English texts the input
        // reads "大家好[smile]".
        Assert.Equal($"大家好[{emoji}]", Panels.Read("chat_view", "input"));
        game.Click("chat_view", "say");
        // Compares the beginning only, so the check doesn't depend on how the emoji is shown in
        // the line.
        game.StepUntil(() => Panels.Read("chat_view", "lines/2/words").StartsWith("大家好"));
        game.SaveScreenshot("chat");
        game.Click("chat_view", "close");
    }

    static void Reconnect(GameWindow game)
    {
        var resumed = 0;
        // Subscribed before the reconnect is started, so that the command can't be missed.
        NotificationManager.Instance.AddCommand(NoticeCommand.RECONNECT_SUCCEED, _ => resumed++);
        NetworkStateManager.Instance.TryReconnect();
        game.StepUntil(() => resumed == 1);
        Assert.True(NetworkManager.Instance.IsConnect);
    }

    static void AssertCleanLogs(GameWindow game, GameServer server)
    {
        // The server's log and the client's lines are searched together for a word of the
        // password. The check for errors below covers the client's lines alone.
        Assert.DoesNotContain("sesame", server.Log + string.Join('\n', game.Lines.Select(line => line.Text)));
        Assert.DoesNotContain(game.Lines, line => line.Kind is LogKind.Error or LogKind.Exception);
    }

    static GameWindow Start(TestDesktop desktop, DeviceLanguage language = DeviceLanguage.English)
    {
        // The fake device sets the language, so a test doesn't depend on that of the machine it
        // runs on.
        var game = desktop.Start(setup => setup with { Device = new FakeDevice(language: language) });
        game.WaitForPanel("login_view");
        // Until the server list has arrived and the caption names a server, the buttons only request the list again.
        game.StepUntil(static () => Panels.Read("login_view", "server").Contains('·'));
        // Key presses go to the window that has the focus, so this comes before any typing.
        game.Input.Focus("Vorn");
        return game;
    }
}
