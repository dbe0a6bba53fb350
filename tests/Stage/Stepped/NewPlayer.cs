using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>
/// Plays the sample world like a person who has never seen it: looks at the screen a few times a second, and touches or types
/// what it asks for. It never sends a message or calls into the game. It must be the stage's first client.
/// </summary>
sealed class NewPlayer
{
    const string Password = "open sesame";

    /// <summary>The buttons that lead on, in the order in which they catch the eye.</summary>
    static readonly (string Panel, string Button)[] buttons =
    [
        ("revival_view", "here"),
        ("ending_view", "close"),
        ("dialogue_view", "next"),
        ("dungeon_result", "leave"),
        ("duel_intro", "fight"),
        ("duel_result", "leave"),
        ("duel_result", "again"),
        ("role_view", "enter"),
    ];

    readonly WorldStage stage;
    readonly string name;
    readonly int career;
    readonly Func<AppSetup>? platform;
    readonly List<string> earlierErrors = [];
    string? lastTap;
    double nextLook;
    bool hasAccount;

    /// <param name="platform">As for <see cref="WorldStage.Start"/>.</param>
    public NewPlayer(WorldStage stage, string name, int career = 1, Func<AppSetup>? platform = null)
    {
        (this.stage, this.name, this.career, this.platform) = (stage, name, career, platform);
        Client = stage.Start(platform);
    }

    /// <summary>Raised with the panel and the element before each tap.</summary>
    public event Action<string, string>? Tapping;

    public GameClient Client { get; private set; }

    /// <summary>In seconds, between two looks at the screen.</summary>
    public double ReactionTime { get; init; } = 0.5;

    public bool FollowsFinger { get; init; } = true;

    /// <summary>Includes those from before a restart.</summary>
    public IEnumerable<string> Errors => earlierErrors.Concat(Client.Errors);

    /// <summary>The element at which the tutorial points, if any.</summary>
    public static (string Panel, string Element)? Finger => GuideLogicManager.Instance.ShowingGuideId is { } id
        && Steps.Find(id)?.GuideShow is { } shown ? (shown.uiPnlId, shown.uiElemId) : null;

    static GuideSteps Steps => PrivateField.Of<GuideSteps>(GuideLogicManager.Instance);

    /// <summary>A person is slower than the short delay with which a finger appears, or its icon slides in.</summary>
    static bool IsFingerComing => !MainIconManager.Instance.IsUpdateLeftFrameZero()
        || (Finger == null && Steps.InProgress.Any(static step => step.CheckShow()));

    /// <summary>Whether the element is on the screen. A hidden element is parked outside it, with its children.</summary>
    public static bool Sees(string panel, string element) =>
        UICompInstanceManager.Instance.GetUsingUIPanel(panel)
            is { IsPanelShowing: true, Status: UICompInstance.PanelStatus.Normal }
        && GameWindow.Element(panel, element) is { IsActuallyShowing: true } found
        && found.Object.Transform.Position.X <= App.Current.Screen.Width;

    /// <summary>Plays until the condition holds; fails after that many seconds of game time.</summary>
    public void PlayUntil(Func<bool> condition, double seconds = 180)
    {
        for (var end = stage.Time + seconds; !condition();)
        {
            if (stage.Time > end) Assert.Fail($"The player is stuck. {Describe()}");
            if (stage.Time < nextLook)
            {
                stage.Step();
                continue;
            }
            Act();
            nextLook = stage.Time + ReactionTime;
        }
    }

    /// <summary>Kills the client and starts another, at its login screen.</summary>
    public void Restart()
    {
        earlierErrors.AddRange(Client.Errors);
        stage.Kill(Client);
        Client = stage.Start(platform);
    }

    public void Tap(string panel, string element)
    {
        Tapping?.Invoke(panel, element);
        lastTap = $"{panel}/{element} at {stage.Time:F0} s";
        Client.Tap(panel, element);
    }

    string Describe() =>
        $"At {stage.Time:F0} s on map {LevelManager.Instance.CurrentDupID} at {ActorManager.Instance.Player?.Pos}; the tracker "
        + $"reads '{GameWindow.Read("task_tracker", "aim")}', '{GameWindow.Read("task_tracker", "hint")}'; last tap: {lastTap}.\n"
        + string.Join('\n', Errors.Take(5));

    void Act()
    {
        if (Sees("login_view", "account")) SignIn();
        else if (Sees("create_view", "create")) CreateRole();
        else if (FollowsFinger && IsFingerComing) return;
        else if (FollowsFinger && Finger is var (page, pointed) && CanReach(page, pointed)) Follow(page, pointed);
        else if (Array.Find(buttons, static next => Sees(next.Panel, next.Button)) is ({ } panel, { } button)) Tap(panel, button);
        // The tracker shows its arrow while it waits for a tap.
        else if (Sees("task_tracker", "arrow") && LevelManager.Instance.IsRunning) Tap("task_tracker", "go");
    }

    /// <summary>A page that is open covers the main screen. The tracker is left alone while it is busy.</summary>
    static bool CanReach(string panel, string element) => Sees(panel, element) && LevelManager.Instance.IsRunning
        && !buttons.Any(next => next.Panel != panel && Sees(next.Panel, next.Button))
        && (panel != "task_tracker" || Sees(panel, "arrow"));

    void Follow(string panel, string element)
    {
        if (element == "walk") Client.Press(Key.W, seconds: 1);
        else Tap(panel, element);
    }

    void SignIn()
    {
        Type("login_view", "account", name);
        Type("login_view", "password", Password);
        Tap("login_view", hasAccount ? "sign_in" : "register");
        hasAccount = true;
        stage.StepUntil(static () => !Sees("login_view", "account"));
    }

    void CreateRole()
    {
        Tap("create_view", $"career_{career}");
        Type("create_view", "nick", name);
        Tap("create_view", "create");
        stage.StepUntil(static () => !Sees("create_view", "create"));
    }

    void Type(string panel, string field, string text)
    {
        if (GameWindow.Read(panel, field) == text) return;
        Tap(panel, field);
        stage.Wait(ReactionTime);
        Client.Push(new WindowEvent(WindowEventKind.TextTyped, Text: text));
        stage.Wait(ReactionTime);
    }
}
