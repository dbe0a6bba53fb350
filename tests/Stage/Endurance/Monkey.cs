using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;
using Vorn.UI;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>
/// A monkey test: plays with random input, map changes, cut connections and minimising, often without waiting for the last
/// action to finish. A logged error is a finding, and so is a state without a <see cref="WayBack"/>.
/// </summary>
sealed class Monkey : IDisposable
{
    const string Name = "Mira";
    const int PortalToSummit = 22, BesidePortal = 12, FirstBornPoint = 10, LastTask = 6, SettledDisplayLevel = 3;

    /// <summary>Logged as an error, but no fault: the server refuses a map change that is requested during another.</summary>
    const string RefusedMapChange = "地图切换失败";

    /// <summary>Seconds of random play between two checks of the way back.</summary>
    const double RoundLength = 40;

    static readonly string[] signOutButtons = ["settings_view/leave", "settings_view/change_role"];

    static readonly string[] texts =
    [
        "hello", "/looks", "/bots", "你好，山谷", "[smile][smile]", "[014#-1#Shop#42]", "[999#01#", "<color=#f00>%s {0}</b>",
        "\U0001F98A\u202E", " ", new string('W', 300),
    ];

    readonly WorldStage stage;
    readonly Random random;
    readonly WayBack wayBack;
    readonly Action[] actions;
    readonly Dictionary<string, int> tapCounts = [];

    public Monkey(int seed)
    {
        stage = new WorldStage(seed: seed);
        random = new Random(seed);
        Client = stage.Join(Name, career: 1 + (seed % 2));
        wayBack = new WayBack(stage, Client, Name);
        Findings = new Findings(stage, seed);

        (int Weight, Action Play)[] table =
        [
            (110, TapButton), (20, TapAnywhere), (16, Drag), (4, Pinch), (4, TurnWheel), (30, PressKey), (5, Type), (3, Chat),
            (4, Idle), (3, ChangeMap), (1, StartDuel), (1, VisitOtherServer), (2, CutConnection), (2, Minimise), (1, LowerMemory),
            (1, WinDungeon), (1, OpenEnding),
        ];
        actions = [.. table.SelectMany(static row => Enumerable.Repeat(row.Play, row.Weight))];
    }

    public GameClient Client { get; }

    public Findings Findings { get; }

    /// <summary>Whether the monkey also leaves the world. That resets most of the client, and so hides leaks.</summary>
    public bool SignsOut { get; init; }

    public int ActionCount { get; private set; }

    public int MostTapsBack => wayBack.MostTaps;

    public SortedSet<int> VisitedMaps { get; } = [];

    public IEnumerable<string> TappedPanels => tapCounts.Keys.Select(static name => name.Split('/')[0]).Distinct().Order();

    static bool IsInValley => LevelManager.Instance is { CurrentDupID: Valley, IsRunning: true };

    static bool IsAtBornPoint => IsInValley && ActorManager.Instance.Player is { } player
        && Vector3.Distance(player.Pos, StaticModuleFunc.GetMissionPos(FirstBornPoint)) < 1;

    /// <summary>Plays until the stage's clock reads that many minutes, and ends with a player who walks.</summary>
    /// <returns>False if the client got stuck, which ends the run.</returns>
    public bool PlayUntil(double minutes)
    {
        while (stage.Time < minutes * 60)
        {
            for (var end = stage.Time + RoundLength; stage.Time < end; ActionCount++)
            {
                actions[random.Next(actions.Length)]();
                stage.Wait(Math.Pow(random.NextDouble(), 3));
                ReadLog();
            }
            if (!FindWayBack()) return false;
        }
        return true;
    }

    /// <summary>Returns to the village and sweeps the caches, so that two measurements of memory are comparable.</summary>
    public Census Settle()
    {
        GameSetting.DisplayLevel = SettledDisplayLevel;
        // Travel or automatic battle may lead the player away again.
        for (var attempt = 0; attempt < 10 && FindWayBack(); attempt++)
        {
            StaticModuleFunc.ChangeAIState(false);
            if (IsInValley) Client.Send(new TeleportReq { dupId = Valley, pointId = FirstBornPoint });
            else GoTo(Valley);
            stage.Wait(5);
            if (IsAtBornPoint) break;
        }
        return Census.Take(stage, Client);
    }

    /// <summary>Opens the portal to the other server without playing the tasks before it.</summary>
    public void SkipToLastTask() => SkipTo(LastTask);

    public void Dispose()
    {
        Findings.Dispose();
        stage.Dispose();
    }

    bool FindWayBack()
    {
        Findings.Begin("look for the way back");
        var found = wayBack.Find();
        if (!found) Findings.Add($"Stuck {wayBack.DeadEnd}");
        ReadLog();
        return found;
    }

    /// <summary>Also empties the logs, which would otherwise count as a leak.</summary>
    void ReadLog()
    {
        var errors = Client.Lines.Where(static line => line.Kind is not (LogKind.Info or LogKind.Warning));
        foreach (var line in errors.Where(static line => !line.Text.Contains(RefusedMapChange))) Findings.Add(line);
        Client.Lines.Clear();
        stage.Server.Log.Clear();
        if (LevelManager.Instance.IsRunning) VisitedMaps.Add(LevelManager.Instance.CurrentDupID);
    }

    /// <summary>Prefers the less used of two buttons, so that rare pages are explored when they appear.</summary>
    void TapButton()
    {
        var areas = TouchAreas.Reachable();
        if (areas.Count == 0) return;
        var candidates = random.GetItems<UITriggerAera>([.. areas], 2);
        var area = candidates.MinBy(candidate => tapCounts.GetValueOrDefault(TouchAreas.Name(candidate)))!;
        var name = TouchAreas.Name(area);
        tapCounts[name] = tapCounts.GetValueOrDefault(name) + 1;
        var point = Vector2.Lerp(area.RectMin, area.RectMax, new Vector2(random.NextSingle(), random.NextSingle()));
        for (var taps = random.Next(8) == 0 ? 2 : 1; taps > 0; taps--) Tap(name, point);
    }

    void TapAnywhere() => Tap("the screen", RandomPoint());

    void Tap(string name, Vector2 point)
    {
        if (IsForbidden(point)) return;
        Findings.Begin($"tap {name} at {point:0}");
        Client.Tap(point.X, point.Y);
    }

    bool IsForbidden(Vector2 point) => !SignsOut
        && TouchAreas.Reachable().Exists(area => signOutButtons.Contains(TouchAreas.Name(area)) && area.IsInAera(point));

    void Drag() => MoveFingers(1);

    void Pinch() => MoveFingers(2);

    void MoveFingers(int count)
    {
        var paths = Enumerable.Range(0, count).Select(_ => (From: RandomPoint(), To: RandomPoint())).ToArray();
        if (paths.Any(path => IsForbidden(path.From))) return;
        Findings.Begin($"drag {string.Join(" and ", paths.Select(static path => $"{path.From:0} to {path.To:0}"))}");
        var frames = random.Next(2, 30);
        for (var frame = 0; frame <= frames; frame++)
        {
            var kind = frame == 0 ? WindowEventKind.PointerPressed
                : frame < frames ? WindowEventKind.PointerMoved : WindowEventKind.PointerReleased;
            foreach (var (finger, (from, to)) in paths.Index())
            {
                var point = Vector2.Lerp(from, to, (float)frame / frames);
                Client.Push(new WindowEvent(kind, point.X, point.Y, finger));
            }
            stage.Step();
        }
    }

    void TurnWheel()
    {
        var (point, notches) = (RandomPoint(), random.Next(-5, 6));
        Findings.Begin($"turn the wheel by {notches} at {point:0}");
        Client.Push(new WindowEvent(WindowEventKind.PointerMoved, point.X, point.Y));
        Client.Push(new WindowEvent(WindowEventKind.Wheel, Y: notches));
    }

    void PressKey()
    {
        var key = Pick(Enum.GetValues<Key>());
        Findings.Begin($"press {key}");
        Client.Press(key, key is >= Key.W and <= Key.D ? 2 * random.NextDouble() : 0);
    }

    void Type()
    {
        var text = Pick(texts);
        Findings.Begin($"type {text[..Math.Min(text.Length, 30)]}");
        Client.Push(new WindowEvent(random.Next(5) == 0 ? WindowEventKind.TextComposed : WindowEventKind.TextTyped, Text: text));
        if (random.Next(4) > 0) Client.Press(Key.Enter);
    }

    void Chat()
    {
        Findings.Begin("open the chat");
        if (Icons.IsReady("chat") && !IsForbidden(Panels.Bounds(Icons.Panel, Icons.Button("chat")).Center))
            Client.TapIcon("chat");
        stage.Wait(0.5);
        if (!Panels.Shows("chat_view", "input")) return;
        Client.Tap("chat_view", "input");
        Type();
    }

    /// <summary>Gives travel, automatic battle and the duel time to get somewhere.</summary>
    void Idle()
    {
        Findings.Begin("wait");
        stage.Wait(15 * random.NextDouble());
    }

    void ChangeMap() => GoTo(IsInValley ? Cave : Valley);

    void GoTo(int map)
    {
        if (!LevelManager.Instance.IsRunning || ActorManager.Instance.Player == null) return;
        Findings.Begin($"change to map {map}");
        if (LevelManager.Instance.CurrentDupID == Summit) Client.Send(new BackServerReq());
        else LevelManager.Instance.TryChangeToLevel(map);
    }

    void StartDuel()
    {
        if (!IsInValley || ActorManager.Instance.Player == null) return;
        Findings.Begin("open the duel");
        LuaManager.Instance.DoString("require('world/duel').start()");
        stage.Wait(0.5);
        if (Panels.Shows("duel_intro", "fight")) Client.Tap("duel_intro", "fight");
    }

    /// <summary>Plays the cave's course on the server, since random input rarely gets as far as the result page.</summary>
    void WinDungeon()
    {
        if (IsInValley) GoTo(Cave);
        Findings.Begin("win the dungeon");
        for (var end = stage.Time + 20; stage.Time < end && !Panels.IsOpen("dungeon_result"); stage.Wait(0.5))
        {
            if (wayBack.Player?.Visit is not { Course: { IsCleared: false } course, Character.IsDead: false } visit) continue;
            var (phase, character) = (course.Phase, visit.Character);
            course.EndStory(phase.Story);
            foreach (var monster in visit.Map.Creatures.OfType<Monster>().Where(one => one.SpawnId == phase.Spawn).ToList())
            {
                stage.Simulation.Fights.Damage.Deal(character, monster, new Blow(1e6f));
            }
            if (phase.Point != 0) character.Relocate(visit.Map.Data.Nodes.FindDestination(phase.Point)!.Position);
        }
    }

    void OpenEnding()
    {
        if (!IsInValley || ActorManager.Instance.Player == null) return;
        Findings.Begin("open the ending");
        LuaManager.Instance.DoString("require('tasks/ending').open()");
    }

    /// <summary>While the portal is closed, skips one task instead, so that the monkey meets each task on its way.</summary>
    void VisitOtherServer()
    {
        if (!IsInValley || wayBack.Player is not { } player) return;
        var tasks = stage.Simulation.Tasks;
        if (Enumerable.Range(1, LastTask - 1).FirstOrDefault(task => !tasks.IsFinished(player, task)) is > 0 and var current)
        {
            SkipTo(current + 1);
            return;
        }
        Findings.Begin("walk into the portal to the other server");
        Client.Send(new TeleportReq { dupId = Valley, pointId = BesidePortal });
        stage.Wait(0.5);
        if (IsInValley) StaticModuleFunc.NavPos(StaticModuleFunc.GetMissionPos(PortalToSummit), null);
        stage.Wait(4);
    }

    void SkipTo(int task)
    {
        Findings.Begin($"skip to task {task} and reconnect");
        stage.Simulation.SkipToTask(wayBack.Player!, task);
        Client.Network.Cut(serverNotices: true);
    }

    void CutConnection()
    {
        var (serverNotices, staysDown) = (random.Next(2) == 0, SignsOut && random.Next(4) == 0);
        Findings.Begin($"cut the connection (server notices: {serverNotices}, stays down: {staysDown})");
        Client.Network.Cut(serverNotices);
        Client.Network.IsDown = staysDown;
        if (staysDown) stage.Wait(30 * random.NextDouble());
        Client.Network.IsDown = false;
    }

    /// <summary>A long pause ends the session on the server.</summary>
    void Minimise()
    {
        var seconds = Math.Pow(random.NextDouble(), 4) * (SignsOut ? 120 : 20);
        Findings.Begin($"minimise for {seconds:0.0} s");
        Client.Push(new WindowEvent(WindowEventKind.Unfocused));
        Client.Push(new WindowEvent(WindowEventKind.Minimised));
        stage.Wait(seconds);
        Client.Push(new WindowEvent(WindowEventKind.Restored));
        Client.Push(new WindowEvent(WindowEventKind.Focused));
        stage.Step();
    }

    void LowerMemory()
    {
        Findings.Begin("warn of low memory");
        Client.Push(new WindowEvent(WindowEventKind.MemoryLow));
    }

    Vector2 RandomPoint() => new(random.Next(Client.App.Screen.Width), random.Next(Client.App.Screen.Height));

    T Pick<T>(T[] items) => items[random.Next(items.Length)];
}
