using CusProtobuf;
using Vorn.Client;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Protocol;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>One real client on a <see cref="WorldStage"/>. Methods that wait step the whole stage.</summary>
sealed class GameClient : IDisposable
{
    public const string Password = "open sesame";

    readonly WorldStage stage;
    readonly ClientThread? thread;

    public GameClient(WorldStage stage, bool ownThread, LocalNetwork network, Func<AppSetup> setup)
    {
        this.stage = stage;
        thread = ownThread ? new ClientThread() : null;
        Network = network;
        App = Get(() =>
        {
            Shared.Forget();
            var app = new App(setup() with { Echo = Lines.Add });
            Shared.Of<NetworkChoice>().Network = Network;
            FirstScene.Build();
            return app;
        });
        RunFrame = App.Step;
    }

    public App App { get; }

    public LocalNetwork Network { get; }

    /// <summary>A benchmark wraps this to measure the frames.</summary>
    public Action RunFrame { get; set; }

    public List<LogEntry> Lines { get; } = [];

    public IEnumerable<string> Errors =>
        Lines.Where(static line => line.Kind is LogKind.Error or LogKind.Exception or LogKind.Assert)
            .Select(static line => line.Text);

    /// <summary>Evaluates a function on this client's thread, where its singletons are.</summary>
    public T Get<T>(Func<T> function) => thread is null ? function() : thread.Get(function);

    public void Run(Action action) => Get(() =>
    {
        action();
        return true;
    });

    /// <summary>Steps the stage until the condition holds on this client.</summary>
    public void StepUntil(Func<bool> condition, double seconds = 60) => stage.StepUntil(() => Get(condition), seconds);

    /// <summary>Queues a key or pointer event.</summary>
    public void Push(WindowEvent input) => App.Input.Enqueue(input);

    /// <summary>Taps a point, given in pixels from the lower left corner.</summary>
    /// <param name="isDoubleClick">The tap is the second click of a double click.</param>
    public void Tap(float x, float y, bool isDoubleClick = false)
    {
        Push(new WindowEvent(WindowEventKind.PointerPressed, x, y, IsDoubleClick: isDoubleClick));
        stage.Step();
        Push(new WindowEvent(WindowEventKind.PointerReleased, x, y));
        stage.Step();
    }

    /// <summary>Holds a key down for that many seconds, but at least for a frame.</summary>
    public void Press(Key key, double seconds = 0) => Hold(key, () => stage.Wait(Math.Max(seconds, stage.FrameLength)));

    /// <summary>Holds a key down during an action that steps the stage.</summary>
    public void Hold(Key key, Action whileHeld)
    {
        Push(new WindowEvent(WindowEventKind.KeyPressed, Key: key));
        whileHeld();
        Push(new WindowEvent(WindowEventKind.KeyReleased, Key: key));
        stage.Step();
    }

    /// <summary>Taps the middle of a panel's element.</summary>
    public void Tap(string panel, string element, bool isDoubleClick = false)
    {
        var centre = Get(() => Panels.Bounds(panel, element).Center);
        Tap(centre.X, centre.Y, isDoubleClick);
    }

    /// <param name="name">As for <see cref="Icons.Button"/>.</param>
    public void TapIcon(string name)
    {
        StepUntil(() => Icons.IsReady(name));
        Tap(Icons.Panel, Get(() => Icons.Button(name)));
    }

    public void WaitForPanel(string panel) => StepUntil(() => Panels.IsOpen(panel));

    public void Send(Message message) => Run(() => NetworkManager.Instance.Send(IdOf(message), message));

    /// <summary>Handles a message at once, as if the server had sent it.</summary>
    public void Receive(Message message) =>
        Run(() => NetworkEventManager.Instance.InvokeCallBack((int)IdOf(message), MessageCodec.Encode(message)));

    /// <summary>Calls back for each message of the type that the client handles.</summary>
    public void On<T>(Action<T> callback) where T : Message, new() => Run(() =>
        NetworkEventManager.Instance.RegisterEventHandler(IdOf(new T()), (_, body) => callback(MessageCodec.Decode<T>(body))));

    /// <summary>Runs an action and steps until the client has handled a message of the type.</summary>
    public T Await<T>(Action? cause = null) where T : Message, new()
    {
        T? received = null;
        var id = IdOf(new T());
        BaseDelegate<int, byte[]> handler = (_, body) => received ??= MessageCodec.Decode<T>(body);
        Run(() => NetworkEventManager.Instance.RegisterEventHandler(id, handler));
        cause?.Invoke();
        stage.StepUntil(() => received != null);
        Run(() => NetworkEventManager.Instance.RemoveEventHandler(id, handler));
        return received!;
    }

    /// <summary>Signs in through the login view, and steps until the login map runs.</summary>
    /// <param name="isNew">False signs in to an account that another client has registered.</param>
    public AuthRsp SignIn(string account, bool isNew = true)
    {
        // The server list takes a few frames to arrive.
        stage.Wait(0.5);
        FillLogin(account);
        var response = Await<AuthRsp>(() => Tap("login_view", isNew ? "register" : "sign_in"));
        WaitForPanel(response.rolelist.Count == 0 ? "create_view" : "role_view");
        return response;
    }

    public void FillLogin(string account) => Run(() =>
    {
        Panels.Element("login_view", "account")!.Object.Get<InputField>()!.Content = account;
        Panels.Element("login_view", "password")!.Object.Get<InputField>()!.Content = Password;
    });

    /// <returns>The role's id.</returns>
    public long CreateRole(string name, int career = 1) =>
        Await<CreateRoleRsp>(() => Send(new CreateRoleReq { nick = name, roleType = career, sex = career })).roleId;

    public void EnterWorld(long role) =>
        Await<WaitForStartRsp>(() => Send(new SelectRoleReq { id = role, language = (int)Server.Language.English }));

    public void ChangeMap(int map) => Await<WaitForStartRsp>(() => Run(() => LevelManager.Instance.TryChangeToLevel(map)));

    /// <summary>Waits for the story with which a dungeon begins, and skips it.</summary>
    public void SkipStory()
    {
        StepUntil(static () => StoryManager.Instance.IsPlaying());
        Await<DupFinishNodeRsp>(() => Run(StaticModuleFunc.StopStory));
    }

    /// <summary>Cuts the connection, and steps until the client has reconnected by itself and its map runs again.</summary>
    public void CutAndReconnect(bool serverNotices = true) => Await<WaitForStartRsp>(() => Network.Cut(serverNotices));

    /// <summary>Runs one frame; <see cref="WorldStage.Step"/> calls this.</summary>
    public void Step() => Run(() =>
    {
        Network.Exchange();
        RunFrame();
        Network.Exchange();
    });

    public void Dispose()
    {
        Run(App.Dispose);
        Run(Shared.Forget);
        thread?.Dispose();
    }

    static EProtocol IdOf(Message message) => (EProtocol)Server.Packets.IdOf(message.MessageType);
}
