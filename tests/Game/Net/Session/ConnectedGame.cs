using System.Buffers.Binary;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>A game at the login view, connected without latency to a server that the test controls.</summary>
sealed class ConnectedGame : IDisposable
{
    readonly Dictionary<EProtocol, Func<Message?>> responders = [];

    public ConnectedGame(bool connect = true, IFileSource? package = null)
    {
        Stage = new GameStage(setup => setup with { Package = package ?? setup.Package });
        Network = new SimulatedNetwork(new Random(1)) { Lag = 0, Accept = OnAccept };
        Shared.Of<NetworkChoice>().Network = Network;
        Stage.App.World.Create("MainEnter").Add<MainEnter>();
        Stage.StepUntil(() => MainUpdate.Instance.IsLoginViewLoaded);
        Step(4);
        NetworkManager.Instance.SetNeedReconnectState(true);
        if (connect) Connect();
    }

    public GameStage Stage { get; }

    public SimulatedNetwork Network { get; }

    public List<SimulatedLink> Links { get; } = [];

    /// <summary>The packets that the game has sent, with their times.</summary>
    public List<(double Time, EProtocol Id, byte[] Packet)> Sent { get; } = [];

    /// <summary>The posted commands, of those passed to <see cref="Watch"/>.</summary>
    public List<string> Commands { get; } = [];

    /// <summary>Results of all calls of <see cref="Connect"/>.</summary>
    public List<bool> Results { get; } = [];

    public double Now => Stage.App.Clock.Time;

    public void Connect()
    {
        NetworkManager.Instance.Connect("game.example", 7000, false, Results.Add);
        Step();
    }

    /// <summary>Sets the response factory for a request id. A null result sends no response.</summary>
    public void SetResponse(EProtocol request, Func<Message?> response) => responders[request] = response;

    public void SendToGame(Message message) =>
        SendToGame(Enum.Parse<EProtocol>(message.GetType().Name), MessageCodec.Encode(message));

    public void SendToGame(EProtocol id, params byte[] body) => Links[^1].Write(Packet.Of((int)id, body));

    /// <summary>Steps in frames of 0.1 seconds.</summary>
    public void Step(double seconds = 0.1)
    {
        for (var left = Math.Round(seconds * 10); left > 0; left--)
        {
            Network.RunUntil(Network.Now + 0.1);
            Stage.Step(0.1);
        }
    }

    public void StepUntil(Func<bool> condition) => Stage.StepUntil(condition, () => Step());

    public void Watch(params string[] commands)
    {
        foreach (var command in commands) NotificationManager.Instance.AddCommand(command, Commands.Add);
    }

    public IEnumerable<double> TimesOf(EProtocol id) =>
        Sent.Where(sent => sent.Id == id).Select(sent => Math.Round(sent.Time, 1));

    public void Dispose() => Stage.Dispose();

    void OnAccept(SimulatedLink link)
    {
        Links.Add(link);
        link.Sent = packet =>
        {
            var id = (EProtocol)BinaryPrimitives.ReadUInt16BigEndian(packet.AsSpan(4));
            Sent.Add((Now, id, packet));
            if (responders.GetValueOrDefault(id)?.Invoke() is { } response) SendToGame(response);
            else if (id == EProtocol.HeartbeatReq && !responders.ContainsKey(id)) SendToGame(EProtocol.HeartbeatRsp, packet[6..]);
        };
    }
}
