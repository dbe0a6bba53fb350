using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Protocol;
using Vorn.Server;
using Vorn.UI;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>
/// Hands a client on a map broken messages of every type that it handles there. A message may cause one log line, but no
/// exception, hang or huge allocation, and there must be a <see cref="WayBack"/> afterwards.
/// </summary>
sealed class MessageFuzzer : IDisposable
{
    const string Name = "Mira";
    const uint UnknownUid = 987_654, Boar = 10002;
    const int FramesPerMessage = 2;

    /// <summary>In bytes, for a message and the frames after it.</summary>
    const long MaxAllocation = 64 << 20;

    /// <summary>For a message that describes an actor with all its looks; each broken property logs its own line.</summary>
    const int MaxLinesPerActor = 8;

    static readonly MessageType[] actorDescriptions =
        [EnterViewRsp.Type, EnterDupRsp.Type, SyncActorPropRsp.Type, WorshipGuildListRsp.Type];

    /// <summary>
    /// Even when well-formed, these stop the player until the server says otherwise: with a speed of 0, a death, a knock that
    /// holds it in the air, or the announcement that the world is sent again. A reconnect must end that.
    /// </summary>
    static readonly MessageType[] mayStopPlayer =
        [EnterViewRsp.Type, EnterDupRsp.Type, SyncActorPropRsp.Type, SyncActorDieRsp.Type, StartKnockRsp.Type, ReconnectRsp.Type];

    static readonly string[] pages = ["bag", "wardrobe", "map", "ranking", "chat", "settings"];

    readonly WorldStage stage;
    readonly WayBack wayBack;
    readonly MessageForge forge;
    readonly Random random;
    readonly int mapId;
    Monster? boar;

    public MessageFuzzer(int seed, int mapId)
    {
        this.mapId = mapId;
        stage = new WorldStage(static settings => settings with { CreaturesWander = false }, seed);
        random = new Random(seed);
        Client = stage.Join(Name, career: 1 + (seed % 2));
        wayBack = new WayBack(stage, Client, Name);
        forge = new MessageForge(random);
        Findings = new Findings(stage, seed);

        ReturnToMap();
        Types = [.. MessageTypes.All.Where(static type => HasHandler<byte[]>(type) || HandledByScripts(type))];
        LearnFromRealMessages();
    }

    public Findings Findings { get; }

    public IReadOnlyList<MessageType> Types { get; }

    /// <summary>Whether to open the pages afterwards, since scripts store much that they show only there.</summary>
    public bool OpensPages { get; init; }

    public int MessageCount { get; private set; }

    public long LargestAllocation { get; private set; }

    /// <summary>The types after which the player walked only once a reconnect had restored the server's state.</summary>
    public SortedSet<string> NeededReconnect { get; } = [];

    /// <summary>Owned by the stage.</summary>
    GameClient Client { get; }

    Character Character => wayBack.Player!.Visit!.Character;

    /// <summary>Sends each type with every flaw, and then with that many random mixtures.</summary>
    public void Run(int mixtures)
    {
        Flaw[] flaws = [Flaw.Missing, Flaw.Zero, Flaw.Largest, Flaw.Smallest, .. Enumerable.Repeat(Flaw.Mixed, mixtures)];
        foreach (var type in Types)
        {
            ReturnToMap();
            var (uids, sent) = (ChooseActors(), new HashSet<string>());
            foreach (var flaw in flaws)
            {
                foreach (var actors in uids.Chunk(flaw == Flaw.Mixed ? uids.Length : 1))
                {
                    var message = forge.Create(type, flaw, actors);
                    if (sent.Add(MessageForge.Describe(message))) Deliver(message);
                }
            }
            if (!Recover(type)) return;
            if (OpensPages && HandledByScripts(type)) OpenPages();
        }
    }

    public void Dispose()
    {
        Findings.Dispose();
        stage.Dispose();
    }

    static bool HandledByScripts(MessageType type) => HasHandler<ByteArray>(type);

    static bool HasHandler<TBody>(MessageType type) => Packets.TryGetId(type, out var id)
        && !PrivateField.Of<HandlerTable<int, BaseDelegate<int, TBody>>>(NetworkEventManager.Instance)[id].IsEmpty;

    void ReturnToMap()
    {
        if (Character.Map.Id == mapId) return;
        Client.ChangeMap(mapId);
        if (mapId == Cave) Client.SkipStory();
    }

    void OpenPages()
    {
        foreach (var page in pages.Where(Icons.IsReady))
        {
            Findings.Begin($"open the {page}");
            Client.TapIcon(page);
            stage.Wait(0.4);
            if (TouchAreas.Reachable().Find(static area => area.ElementCid == "close") is { } close)
                Client.Tap(close.PanelCid!, "close");
        }
        ReadLog();
    }

    /// <summary>Listens to a login and a short fight.</summary>
    void LearnFromRealMessages()
    {
        var isLearning = true;
        foreach (var type in Types)
        {
            NetworkEventManager.Instance.RegisterEventHandler(Packets.IdOf(type), (int _, byte[] body) =>
            {
                var message = type.Create();
                MessageCodec.Decode(body, message);
                if (isLearning) forge.Learn(message);
            });
        }
        Client.CutAndReconnect();
        boar = SpawnBoar();
        var fights = stage.Simulation.Fights;
        fights.Buffs.Apply(boar, 2, Character);
        for (var skill = Key.D1; skill <= Key.D5; skill++) Client.Press(skill, 1);
        fights.Damage.Deal(Character, boar, new Blow(1e6f));
        stage.Wait(1);
        isLearning = false;
        Client.Lines.Clear();
    }

    Monster SpawnBoar() => stage.Simulation.Population.SpawnMonster(
        Character.Map, new Spawn(0, Character.Position, 3, 1, Boar, 0));

    /// <summary>The player, a monster, another player if the map has bots, and an id that no actor has.</summary>
    uint[] ChooseActors()
    {
        var map = Character.Map;
        if (boar != null && map.Creatures.Contains(boar)) map.Remove(boar);
        boar = SpawnBoar();
        Creature[] others = [boar, .. map.Creatures.OfType<Bot>().Take(1)];
        foreach (var other in others)
        {
            other.Brain = null;
            other.TeleportTo(map.Ground.RandomPoint(Character.Position, 3, random));
        }
        stage.Wait(0.3);
        return [Character.Uid, .. others.Select(static other => other.Uid), UnknownUid];
    }

    void Deliver(Message message)
    {
        var name = message.MessageType.Name;
        Findings.Begin($"{name} {MessageForge.Describe(message)}");
        MessageCount++;
        var before = GC.GetAllocatedBytesForCurrentThread();
        Client.App.Guard(() => Client.Receive(message));
        for (var frame = 0; frame < FramesPerMessage; frame++) stage.Step();
        var allocated = GC.GetAllocatedBytesForCurrentThread() - before;
        LargestAllocation = Math.Max(LargestAllocation, allocated);
        if (allocated > MaxAllocation) Findings.Add($"{name} allocated {allocated >> 20} MB");
        var lines = ReadLog();
        if (lines.Count > (actorDescriptions.Contains(message.MessageType) ? MaxLinesPerActor : 1))
            Findings.Add($"{name} logged {lines.Count} lines", string.Join('\n', lines.Take(5)));
    }

    /// <summary>Records the exceptions, including those of scripts, and returns the other warnings and errors.</summary>
    List<string> ReadLog()
    {
        var lines = Client.Lines.Where(static line => line.Kind != LogKind.Info)
            .ToLookup(static line => line.Kind == LogKind.Exception || line.Text.Contains("stack traceback"));
        Client.Lines.Clear();
        lines[true].ToList().ForEach(Findings.Add);
        return [.. lines[false].Select(static line => line.Text)];
    }

    bool Recover(MessageType type)
    {
        Findings.Begin("look for the way back");
        // A death shows its page late, which would be blamed on the next type.
        if (mayStopPlayer.Contains(type)) stage.Wait(1.5);
        var walks = wayBack.Find(seconds: 6);
        if (ReadLog() is { Count: > 10 } lines) Findings.Add($"{type} keeps logging", string.Join('\n', lines.TakeLast(3)));
        if (!walks)
        {
            NeededReconnect.Add(type.Name);
            if (!mayStopPlayer.Contains(type)) Findings.Add($"{type} stopped the player", wayBack.DeadEnd);
            Findings.Begin("reconnect");
            Client.Network.Cut(serverNotices: true);
            walks = wayBack.Find();
        }
        if (!walks) Findings.Add($"Stuck after {type} {wayBack.DeadEnd}");
        // The test walks add up, and would lead into a portal.
        if (walks) Client.Send(new TeleportReq { pointId = (uint)Character.Map.Data.Nodes.BornPoints[0].Id });
        stage.Wait(0.2);
        ReadLog();
        return walks;
    }
}
