using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>
/// Plays the sample world like a first-time user: looks at the screen a few times a second, and touches or types
/// what it asks for. It never sends a message or calls into the game. It must be the stage's first client.
/// </summary>
sealed class NewPlayer
{
    /// <summary>In seconds, between two looks at the screen.</summary>
    const double ReactionTime = 0.5;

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
    readonly List<string> earlierErrors = [];
    string? lastTap;
    double nextLook;
    bool hasAccount;

    public NewPlayer(WorldStage stage, string name, int career = 1)
    {
        this.stage = stage;
        this.name = name;
        this.career = career;
        Client = stage.Start();
    }

    public GameClient Client { get; private set; }

    public bool FollowsFinger { get; init; } = true;

    /// <summary>Includes those from before a restart.</summary>
    public IEnumerable<string> Errors => earlierErrors.Concat(Client.Errors);

    /// <summary>The element at which the tutorial points, if any.</summary>
    public static (string Panel, string Element)? Finger => GuideLogicManager.Instance.ShowingGuideId is { } id
        && Steps.Find(id)?.GuideShow is { } shown ? (shown.uiPnlId, shown.uiElemId) : null;

    static GuideSteps Steps => PrivateField.Of<GuideSteps>(GuideLogicManager.Instance);

    /// <summary>A user is slower than the short delay with which a finger appears, or its icon slides in.</summary>
    static bool IsFingerComing => !MainIconManager.Instance.IsUpdateLeftFrameZero()
        || (Finger == null && Steps.InProgress.Any(static step => step.CheckShow()));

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
        Client = stage.Start();
    }

    void Tap(string panel, string element)
    {
        lastTap = $"{panel}/{element} at {stage.Time:F0} s";
        Client.Tap(panel, element);
    }

    string Describe() =>
        $"At {stage.Time:F0} s on map {LevelManager.Instance.CurrentDupID} at {ActorManager.Instance.Player?.Pos}; the tracker "
        + $"reads '{Panels.Read("task_tracker", "aim")}', '{Panels.Read("task_tracker", "hint")}'; last tap: {lastTap}.\n"
        + string.Join('\n', Errors.Take(5));

    void Act()
    {
        if (Panels.Shows("login_view", "account")) SignIn();
        else if (Panels.Shows("create_view", "create")) CreateRole();
        else if (FollowsFinger && IsFingerComing) return;
        else if (FollowsFinger && Finger is var (page, pointed) && CanReach(page, pointed)) Follow(page, pointed);
        else if (Array.Find(buttons, IsShowing) is ({ } panel, { } button)) Tap(panel, button);
        // The tracker shows its arrow while it waits for a tap.
        else if (Panels.Shows("task_tracker", "arrow") && LevelManager.Instance.IsRunning) Tap("task_tracker", "go");
    }

    static bool IsShowing((string Panel, string Button) entry) => Panels.Shows(entry.Panel, entry.Button);

    /// <summary>A page that is open covers the main screen. The tracker is left alone while it is busy.</summary>
    static bool CanReach(string panel, string element) => Panels.Shows(panel, element) && LevelManager.Instance.IsRunning
        && !buttons.Any(next => next.Panel != panel && IsShowing(next))
        && (panel != "task_tracker" || Panels.Shows(panel, "arrow"));

    void Follow(string panel, string element)
    {
        if (element == "walk") Client.Press(Key.W, seconds: 1);
        else Tap(panel, element);
    }

    void SignIn()
    {
        Type("login_view", "account", name);
        Type("login_view", "password", GameClient.Password);
        Tap("login_view", hasAccount ? "sign_in" : "register");
        hasAccount = true;
        stage.StepUntil(static () => !Panels.Shows("login_view", "account"));
    }

    void CreateRole()
    {
        Tap("create_view", $"career_{career}");
        Type("create_view", "nick", name);
        Tap("create_view", "create");
        stage.StepUntil(static () => !Panels.Shows("create_view", "create"));
    }

    void Type(string panel, string field, string text)
    {
        if (Panels.Read(panel, field) == text) return;
        Tap(panel, field);
        stage.Wait(ReactionTime);
        Client.Push(new WindowEvent(WindowEventKind.TextTyped, Text: text));
        stage.Wait(ReactionTime);
    }
}
