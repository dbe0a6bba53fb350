using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Game.Tests;

/// <summary>
/// A whole game that plays for some minutes on a simulated network, and a player who signs in whenever the game asks for it.
/// All that happens comes from the seed.
/// </summary>
sealed class SessionRun : IDisposable
{
    /// <summary>Seconds in which things go wrong, and then in which all is well.</summary>
    const double Troubled = 60, Quiet = 60;

    readonly Random random;
    readonly GameStage stage;
    readonly SimulatedNetwork network;
    readonly SimulatedServer server;
    readonly DeliveryRule rule;
    readonly List<SimulatedLink> links = [];
    readonly Action<string>? tell;

    /// <summary>Troubles are short and far between, so the player is to notice nothing but a pause.</summary>
    readonly bool isMild;

    /// <summary>
    /// Seconds without a sign of life after which a connection is given up, if frames had no length. A server may also fall
    /// silent when it was just asked to resume a session, and has 5 seconds for the answer.
    /// </summary>
    readonly double longestSilence;
    double signInAt = double.MaxValue, nextTrouble = 5, lastSign, longestFrame;
    int restarts, restarted;
    string? found;

    /// <param name="trace">Gets all that happens.</param>
    public SessionRun(int seed, List<string>? trace = null)
    {
        random = new Random(seed);
        isMild = random.Next(2) == 0;
        longestSilence = isMild ? 12 : 12 + 5;
        rule = new DeliveryRule(Find);
        network = new SimulatedNetwork(random);
        server = new SimulatedServer(network, random, OnArrived, Find) { Madness = isMild ? 0 : random.Next(3) };
        network.Accept = OnAccept;
        if (trace != null) tell = what => trace.Add($"{network.Now,8:f3}  {what}");
        stage = new GameStage(setup => setup with
        {
            Random = new Random(seed),
            Echo = line => tell?.Invoke($"log: {line.Text}"),
        });
        Shared.Of<NetworkChoice>().Network = network;
        // Before the game's own handlers, which may fail.
        foreach (var id in SimulatedServer.Ids) NetworkEventManager.Instance.RegisterEventHandler(id, OnDelivered);
        stage.App.World.Create("MainEnter").Add<MainEnter>();
        stage.StepUntil(() => MainUpdate.Instance.IsLoginViewLoaded);
    }

    /// <summary>The game's time, which stands still while it is paused.</summary>
    double Now => stage.App.Clock.Time;

    /// <returns>What went wrong; null when nothing did.</returns>
    public string? Run()
    {
        NotificationManager.Instance.AddCommand(NoticeCommand.ReEnterLoginScene, _ => signInAt = network.Now + 1);
        signInAt = 0;
        Play(Troubled, () =>
        {
            if (network.Now > nextTrouble) MakeTrouble();
        });
        tell?.Invoke("all is well from now on");
        (network.Lag, network.IsDown, server.Madness) = (0.2, false, 0);
        Play(Quiet, static () => { });
        server.IsTalking = false;
        Play(20, static () => { });
        return found ?? FindAtEnd();
    }

    public void Dispose()
    {
        // Its own end would collect the garbage of the whole process, in each of thousands of runs.
        MainUpdate.Instance.DestroyNow();
        stage.Dispose();
    }

    string? FindAtEnd()
    {
        if (rule.Waiting > 0) return $"{rule.Waiting} messages never reached the game";
        if (server is not { IsTaken: true, Link.IsAlive: true }) return "the session didn't come back";
        if (links.Count(static link => !link.IsClosed) > 1) return "a link that is of no more use was never closed";
        if (UserDataManager.Instance.DBID != SimulatedServer.Role) return "the game has lost its role";
        if (!isMild) return null;
        if (server.SignIns > 1) return "a short cut has ended the session";
        var givenUp = links.Count(static link => link is { IsClosed: true, Cut: Cut.None });
        return givenUp > restarted ? "a sound link was given up" : null;
    }

    void Play(double seconds, Action step)
    {
        for (var end = network.Now + seconds; network.Now < end && found == null; step()) Frame();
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
        var isSilent = NetworkManager.Instance.IsConnect && Now - lastSign > longestSilence + (2 * longestFrame);
        if (MsgBoxManager.Instance.Request is { } box) Answer(box);
        else if (isSilent) Find("a dead link isn't noticed");
    }

    void SignIn()
    {
        signInAt = double.MaxValue;
        NetworkManager.Instance.SetNeedReconnectState(true);
        NetworkManager.Instance.Connect("game.example", 7000, false, connected =>
        {
            tell?.Invoke($"connected: {connected}");
            if (!connected) signInAt = network.Now + 3;
            var request = ProtobufTool.PSerialize(new AuthReq { token = "a token" });
            NetworkManager.Instance.SendMessageToServer(new PackageForSend(EProtocol.AuthReq, request));
        });
    }

    void Answer(ShowMsgBoxReq box)
    {
        if (random.Next(20) > 0) return;
        tell?.Invoke($"the player answers the box with {box.buttonCount} buttons");
        MsgBoxManager.Instance.Answer(1);
    }

    void MakeTrouble()
    {
        nextTrouble = network.Now + (isMild ? 25 : random.NextDouble() * 20);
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
                tell?.Invoke($"nobody takes connections: {network.IsDown}");
                break;
            case 6:
                network.Lag = random.NextDouble() * random.Next(15);
                tell?.Invoke($"lag: {network.Lag}");
                break;
            default:
                if (server.Link is not { IsAlive: true } link) break;
                link.End((Cut)random.Next(1, 4));
                tell?.Invoke($"cut: {link.Cut}");
                break;
        }
    }

    /// <summary>As a map does that has fallen too far behind, even while an earlier restart is under way.</summary>
    void Restart()
    {
        tell?.Invoke("the game restarts its connection");
        restarts--;
        restarted++;
        NetworkManager.Instance.Disconnect();
        NetworkStateManager.Instance.TryReconnect();
    }

    void Pause(double seconds)
    {
        tell?.Invoke($"the window is away for {seconds} s");
        stage.Window.Push(new WindowEvent(WindowEventKind.Minimised));
        network.After(seconds, () => stage.Window.Push(new WindowEvent(WindowEventKind.Restored)));
    }

    void OnAccept(SimulatedLink link)
    {
        tell?.Invoke("the server takes a connection");
        lastSign = Now;
        links.Add(link);
        server.Accept(link);
    }

    void OnArrived(EProtocol id, int number)
    {
        tell?.Invoke($"arrived: {id} {number}");
        rule.Arrived(id, number, MainUpdate.Instance.bPause);
    }

    void OnDelivered(int id, byte[] body)
    {
        var number = BitConverter.ToInt32(body, body.Length - 4);
        tell?.Invoke($"delivered: {(EProtocol)id} {number}");
        rule.Delivered((EProtocol)id, number);
        if (id == (int)EProtocol.HeartbeatRsp) lastSign = Now;
        // The network's threads don't wait for the game's.
        if (random.Next(10) == 0) network.RunUntil(network.Now + 0.01);
        if (id > 60_000 && random.Next(500) == 0) throw new InvalidOperationException("a handler fails");
    }

    void Find(string fault)
    {
        tell?.Invoke($"FAULT: {fault}");
        found ??= fault;
    }
}
