using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>
/// Runs the whole game for a few minutes on a simulated network, with a player who signs in whenever prompted. The seed
/// determines the entire run.
/// </summary>
sealed class SessionRun : IDisposable
{
    /// <summary>Seconds of fault injection, followed by seconds of healthy network.</summary>
    const double FaultySeconds = 60, HealthySeconds = 60;

    readonly Random random;
    readonly GameStage stage;
    readonly SimulatedNetwork network;
    readonly SimulatedServer server;
    readonly DeliveryChecker checker;
    readonly List<SimulatedLink> links = [];
    readonly Action<string>? writeTrace;

    /// <summary>Faults are short and rare, so the session must survive them without a new sign-in.</summary>
    readonly bool isMild;

    /// <summary>
    /// Seconds of silence after which the game must drop a connection, not counting frame time. Includes the 5-second reconnect
    /// timeout when the server may go silent right after a reconnect request.
    /// </summary>
    readonly double longestSilence;
    double signInAt = double.MaxValue, nextFaultAt = 5, lastHeardAt, longestFrame;
    int restarts, restarted;
    string? firstFault;

    /// <param name="trace">Receives a line for every event.</param>
    public SessionRun(int seed, List<string>? trace = null)
    {
        random = new Random(seed);
        isMild = random.Next(2) == 0;
        longestSilence = isMild ? 12 : 12 + 5;
        checker = new DeliveryChecker(ReportFault);
        network = new SimulatedNetwork(random);
        server = new SimulatedServer(network, random, OnArrived, ReportFault) { FaultsPerTen = isMild ? 0 : random.Next(3) };
        network.Accept = OnAccept;
        if (trace != null) writeTrace = what => trace.Add($"{network.Now,8:f3}  {what}");
        stage = new GameStage(setup => setup with
        {
            Random = new Random(seed),
            Echo = line => writeTrace?.Invoke($"log: {line.Text}"),
        });
        Shared.Of<NetworkChoice>().Network = network;
        // Registered before the game's own handlers, which may throw.
        foreach (var id in SimulatedServer.Ids) NetworkEventManager.Instance.RegisterEventHandler(id, OnDelivered);
        stage.App.World.Create("MainEnter").Add<MainEnter>();
        stage.StepUntil(() => MainUpdate.Instance.IsLoginViewLoaded);
        // The stage stores the session. This game has no maps, so the stage is started without the login map.
        new LoginStage().Init();
    }

    /// <summary>Game time, which stops while the game is paused.</summary>
    double Now => stage.App.Clock.Time;

    /// <returns>The first fault, or null.</returns>
    public string? Run()
    {
        NotificationManager.Instance.AddCommand(NoticeCommand.ReEnterLoginScene, _ =>
        {
            checker.SignedOut();
            signInAt = network.Now + 1;
        });
        signInAt = 0;
        Play(FaultySeconds, () =>
        {
            if (network.Now > nextFaultAt) InjectFault();
        });
        writeTrace?.Invoke("all is well from now on");

        network.Lag = 0.2;
        network.IsDown = false;
        server.FaultsPerTen = 0;

        Play(HealthySeconds, static () => { });
        server.SendsTraffic = false;
        Play(20, static () => { });
        return firstFault ?? CheckFinalState();
    }

    public void Dispose()
    {
        // A normal shutdown would force a full garbage collection in each of thousands of runs.
        MainUpdate.Instance.DestroyNow();
        stage.Dispose();
    }

    string? CheckFinalState()
    {
        if (checker.Waiting > 0) return $"{checker.Waiting} messages never reached the game";
        if (server is not { HasSession: true, Link.IsAlive: true }) return "the session didn't come back";
        if (links.Count(static link => !link.IsClosed) > 1) return "a link that is of no more use was never closed";
        if (UserDataManager.Instance.DBID != SimulatedServer.Role) return "the game has lost its role";
        if (!isMild) return null;
        if (server.SignIns > 1) return "a short cut has ended the session";
        var givenUp = links.Count(static link => link is { IsClosed: true, LinkFailure: LinkFailure.None });
        return givenUp > restarted ? "a sound link was given up" : null;
    }

    void Play(double seconds, Action step)
    {
        for (var end = network.Now + seconds; network.Now < end && firstFault == null; step()) Frame();
    }

    void Frame()
    {
        var length = random.Next(10) == 0 ? random.NextDouble() : 0.2;
        longestFrame = Math.Max(longestFrame, length);
        network.RunUntil(network.Now + length);
        stage.Step(length);
        if (stage.App.Paused) return;
        if (network.Now > signInAt) SignIn();
        if (restarts > 0 && random.Next(2) == 0) Restart();
        var isSilent = NetworkManager.Instance.IsConnect && Now - lastHeardAt > longestSilence + (2 * longestFrame);
        if (MsgBoxManager.Instance.Request is { } box) Confirm(box);
        else if (isSilent) ReportFault("a dead link isn't noticed");
    }

    void SignIn()
    {
        signInAt = double.MaxValue;
        NetworkManager.Instance.SetNeedReconnectState(true);
        NetworkManager.Instance.Connect("game.example", 7000, false, connected =>
        {
            writeTrace?.Invoke($"connected: {connected}");
            if (!connected) signInAt = network.Now + 3;
            var request = ProtobufTool.PSerialize(new AuthReq { token = "a token" });
            NetworkManager.Instance.SendMessageToServer(new PackageForSend(EProtocol.AuthReq, request));
        });
    }

    void Confirm(ShowMsgBoxReq box)
    {
        if (random.Next(20) > 0) return;
        writeTrace?.Invoke($"the player confirms the box with {box.buttonCount} buttons");
        MsgBoxManager.Instance.CloseWithResult(1);
    }

    void InjectFault()
    {
        nextFaultAt = network.Now + (isMild ? 25 : random.NextDouble() * 20);
        switch (random.Next(isMild ? 5 : 7))
        {
            case 0:
                Pause(random.NextDouble() * (isMild ? 20 : 60));
                break;
            case 1:
                restarts = random.Next(1, 5);
                break;
            case 5:
                network.IsDown = !network.IsDown;
                writeTrace?.Invoke($"connections are refused: {network.IsDown}");
                break;
            case 6:
                network.Lag = random.NextDouble() * random.Next(15);
                writeTrace?.Invoke($"lag: {network.Lag}");
                break;
            default:
                if (server.Link is not { IsAlive: true } link) break;
                link.End((LinkFailure)random.Next(1, 4));
                writeTrace?.Invoke($"cut: {link.LinkFailure}");
                break;
        }
    }

    /// <summary>Reconnects as a map does when it falls too far behind, even during an earlier reconnect.</summary>
    void Restart()
    {
        writeTrace?.Invoke("the game restarts its connection");
        restarts--;
        restarted++;
        NetworkManager.Instance.Disconnect();
        NetworkStateManager.Instance.TryReconnect();
    }

    void Pause(double seconds)
    {
        writeTrace?.Invoke($"the window is away for {seconds} s");
        stage.Window.Push(new WindowEvent(WindowEventKind.Minimised));
        network.After(seconds, () => stage.Window.Push(new WindowEvent(WindowEventKind.Restored)));
    }

    void OnAccept(SimulatedLink link)
    {
        writeTrace?.Invoke("the server takes a connection");
        lastHeardAt = Now;
        links.Add(link);
        server.Accept(link);
    }

    void OnArrived(EProtocol id, int number)
    {
        writeTrace?.Invoke($"arrived: {id} {number}");
        checker.Arrived(id, number, MainUpdate.Instance.bPause);
    }

    void OnDelivered(int id, byte[] body)
    {
        var number = BitConverter.ToInt32(body, body.Length - 4);
        writeTrace?.Invoke($"delivered: {(EProtocol)id} {number}");
        checker.Delivered((EProtocol)id, number);
        if (id == (int)EProtocol.HeartbeatRsp) lastHeardAt = Now;
        // Network threads keep running while the game thread handles a message.
        if (random.Next(10) == 0) network.RunUntil(network.Now + 0.01);
        if (id > 60_000 && random.Next(500) == 0) throw new InvalidOperationException("a handler fails");
    }

    void ReportFault(string fault)
    {
        writeTrace?.Invoke($"FAULT: {fault}");
        firstFault ??= fault;
    }
}
