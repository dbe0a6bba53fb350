using System.Buffers.Binary;
using System.Numerics;
using System.Text.Json;
using CusProtobuf;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Primitives;
using Vorn.Protocol;

namespace Vorn.Server.Tests;

/// <summary>A stepped server on the <see cref="TestWorld"/>, whose clients only record what they receive.</summary>
sealed class MapStage : IDisposable
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory("vorn-maps-");
    readonly ManualClock clock = new();
    readonly Settings settings;

    public MapStage(int bots = 0, int seed = 1)
    {
        settings = new Settings { Folder = folder.FullName, World = TestWorld.Write(folder.FullName), Bots = bots };
        Server = new SteppedServer(settings, clock, seed);
    }

    public SteppedServer Server { get; private set; }

    public Simulation Simulation => Server.Core.Simulation!;

    /// <summary>Registers an account and a role of that name, and enters the field.</summary>
    /// <param name="loads">False leaves the client on its loading screen.</param>
    public async Task<RecordingClient> Join(string name, int realm = 1, bool loads = true)
    {
        var client = new RecordingClient(Server, name);
        client.Request(new AuthReq { token = await GetToken("User.register", name), entryId = realm });
        client.Request(new CreateRoleReq { nick = name, roleType = 1 });
        client.Request(new SelectRoleReq { id = client.Last<CreateRoleRsp>().roleId });
        if (loads) client.Request(new WaitForStartReq());
        return client;
    }

    /// <summary>Signs in again, and selects the role that <see cref="Join"/> has created.</summary>
    public async Task<RecordingClient> Return(string name)
    {
        var client = new RecordingClient(Server, name);
        client.Request(new AuthReq { token = await GetToken("User.login", name), entryId = 1 });
        client.Request(new SelectRoleReq { id = client.Last<AuthRsp>().rolelist[0].id });
        return client;
    }

    /// <summary>Replaces the server with a new one on the same data folder.</summary>
    public void Restart()
    {
        Server.Dispose();
        Server = new SteppedServer(settings, clock);
    }

    /// <summary>Adds a monster this far east and north of the client's character.</summary>
    public Monster Spawn(uint kind, RecordingClient near, float east, float north = 0, bool thinks = false)
    {
        var position = near.Character.Position + new Vector3(east, 0, north);
        var monster = Simulation.Population.SpawnMonster(near.Character.Map, new Spawn(0, position, 0, 1, kind, 0));
        if (!thinks) monster.Brain = null;
        Wait(0.1);
        return monster;
    }

    public void Hurt(Creature attacker, Creature target, float power) =>
        Simulation.Fights.Damage.Deal(attacker, target, new Blow(power));

    public void Wait(double seconds)
    {
        for (var ticks = Math.Round(seconds / Simulation.TickInterval.TotalSeconds); ticks > 0; ticks--)
        {
            clock.Elapsed += Simulation.TickInterval;
            Server.CatchUp();
        }
    }

    public void Dispose()
    {
        Server.Dispose();
        folder.Delete(recursive: true);
    }

    async Task<string> GetToken(string method, string account)
    {
        var fields = new Dictionary<string, string>
        {
            ["method"] = method,
            ["account"] = account,
            ["password"] = "sesame",
        };
        fields["sign"] = WebClient.Sign(fields, folder.FullName);
        var form = new FormCollection(fields.ToDictionary(field => field.Key, field => new StringValues(field.Value)));
        var response = await Server.Core.BackEnd.Dispatch(form);
        return JsonSerializer.SerializeToElement(response.Data).GetProperty("token").GetString()!;
    }

    sealed class ManualClock : TimeProvider
    {
        public TimeSpan Elapsed { get; set; }

        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => Elapsed.Ticks;

        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch + Elapsed;
    }
}

sealed class RecordingClient(SteppedServer server, string name) : Connection
{
    public List<(EProtocol Id, byte[] Body)> Received { get; } = [];

    /// <summary>The server's own state of this client's role.</summary>
    public PlayerCharacter Character => server.Player(name).Visit!.Character;

    /// <summary>The actors that have entered the view and not left it since the last map entry.</summary>
    public List<uint> InView { get; } = [];

    public List<T> All<T>() where T : Message, new() =>
        [.. Received.Where(message => (int)message.Id == Packets.IdOf(MessageType.Of<T>()))
            .Select(next => MessageCodec.Decode<T>(next.Body))];

    public T Last<T>() where T : Message, new() => All<T>()[^1];

    public void Request(Message message) =>
        server.Deliver(this, new Packet(Packets.IdOf(message.MessageType), MessageCodec.Encode(message)));

    public void Walk(Vector3 from, Vector3 to) => Request(new StartMoveReq { pos = from.ToMessage(), des = to.ToMessage() });

    public void Stop(Vector3 at) => Request(new StopMoveReq { pos = at.ToMessage() });

    /// <summary>Casts from the character's position, eastwards.</summary>
    public void Cast(int skill, int motion = 0, ulong stamp = 0) => Request(new CastSkillReq
    {
        pos = Character.Position.ToMessage(),
        dir = new Vector3(3, 0, 0).ToMessage(),
        skillId = skill,
        motionId = motion,
        timestamp = stamp,
    });

    /// <summary>The damage numbers that the client was sent for the creature.</summary>
    public List<PActorDamageInfo> NumbersOn(Creature creature) => [.. All<SyncActorDamageRsp>()
        .SelectMany(static message => message.actorDamages).Where(list => list.uid == creature.Uid)
        .SelectMany(static list => list.damageList)];

    /// <summary>The property updates that the client was sent for the creature.</summary>
    public List<PActorPropSet> UpdatesOf(Creature creature) => [.. All<SyncActorPropRsp>()
        .SelectMany(static message => message.updateList).Where(update => update.uid == creature.Uid)
        .Select(static update => update.props!)];

    public void ChangeMap(int map)
    {
        Request(new TransferSceneReq { sceneId = map });
        Request(new WaitForStartReq());
    }

    public override void Send(byte[] packets)
    {
        var (id, body) = ((EProtocol)BinaryPrimitives.ReadUInt16BigEndian(packets.AsSpan(2)), packets[6..]);
        Received.Add((id, body));
        if (id == EProtocol.EnterDupRsp) InView.Clear();
        if (id == EProtocol.EnterViewRsp)
            InView.AddRange(MessageCodec.Decode<EnterViewRsp>(body).actors.Select(actor => actor.uid));
        if (id == EProtocol.LeaveViewRsp) InView.RemoveAll(MessageCodec.Decode<LeaveViewRsp>(body).uidList.Contains);
    }

    public override void Close() { }
}
