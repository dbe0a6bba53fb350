using System.Buffers.Binary;
using System.Numerics;
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Server.Tests;

/// <summary>A connection to a stepped server that keeps every message it is sent.</summary>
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
