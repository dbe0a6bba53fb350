using System.Text;
using CusProtobuf;
using Google.Protobuf;
using Vorn.Bench;
using Vorn.Net;
using Vorn.Oracle;
using Vorn.Protocol;

var random = new Random(1);
var filler = new Samples(type => random.Next(10) < 1 ? null
    : type == typeof(string) ? random.Next(3) == 0 ? "玩家名字" + random.Next(100) : "item_icon_" + random.Next(10000)
    : type == typeof(float) ? random.NextSingle() * 100
    : type == typeof(double) ? random.NextDouble()
    : type == typeof(byte[]) ? new byte[20]
    : type == typeof(int) ? random.Next(1 << random.Next(18))
    : type == typeof(uint) ? (uint)random.Next(1 << random.Next(18))
    : type == typeof(long) ? random.NextInt64(1L << random.Next(40))
    : (object)(ulong)random.NextInt64(1L << random.Next(40)));

var all = MessageTypes.All.Select(t => (Type: t, Parser: Peer.Find(t.Name).Parser, M: filler.Fill(t.Create()))).Select(t => (t.Type, t.Parser, t.M, Bytes: MessageCodec.Encode(t.M))).Select(t => (t.Type, t.Parser, t.M, t.Bytes, Theirs: t.Parser.ParseFrom(t.Bytes))).ToArray();
Console.WriteLine($"{all.Length} messages, {all.Sum(a => a.Bytes.Length)} bytes, max {all.Max(a => a.Bytes.Length)}");
MessageType[] scene = [EnterViewRsp.Type, LeaveViewRsp.Type, SyncActorPropRsp.Type, StartMoveRsp.Type, StopMoveRsp.Type, SyncRushRsp.Type, SyncCastSkillRsp.Type, SyncActorDamageRsp.Type, SyncAddBuffRsp.Type, SyncUpdateBuffRsp.Type, SyncDelBuffRsp.Type, SyncActorDieRsp.Type, SkillCdRsp.Type];
var scenes = all.Where(a => scene.Contains(a.Type)).Select(t => (t.Type, t.Parser, t.M, Bytes: MessageCodec.Encode(t.M))).Select(t => (t.Type, t.Parser, t.M, t.Bytes, Theirs: t.Parser.ParseFrom(t.Bytes))).ToArray();
foreach (var s in scenes) Console.WriteLine($"{s.Type.Name} {s.Bytes.Length}");

Message? sink = null; IMessage? sink2 = null;
var pool = ClassLibrary.InsPool;
if (args.Length > 1)
{
    for (int k = 0; k < 20000; k++)
    {
        if (args[1] == "p") foreach (var m in scenes) { sink = pool.Take(m.Type); MessageCodec.Decode(m.Bytes, sink, pool); pool.Return(sink); }
        if (args[1] == "n") foreach (var m in scenes) { sink = m.Type.Create(); MessageCodec.Decode(m.Bytes, sink); }
        if (args[1] == "t") foreach (var m in scenes) sink2 = m.Parser.ParseFrom(m.Bytes);
        if (args[1] == "a" && k < 1000) foreach (var m in all) { sink = m.Type.Create(); MessageCodec.Decode(m.Bytes, sink); }
        if (args[1] == "g" && k < 1000) foreach (var m in all) sink2 = m.Parser.ParseFrom(m.Bytes);
    }
    return;
}
Race[] races =
[
    new("decode all", 0.6,
        () => { foreach (var m in all) { sink = m.Type.Create(); MessageCodec.Decode(m.Bytes, sink); } },
        () => { foreach (var m in all) sink2 = m.Parser.ParseFrom(m.Bytes); }),
    new("decode scene", 0.45,
        () => { for (int i = 0; i < 50; i++) foreach (var m in scenes) { sink = pool.Take(m.Type); MessageCodec.Decode(m.Bytes, sink, pool); pool.Return(sink); } },
        () => { for (int i = 0; i < 50; i++) foreach (var m in scenes) sink2 = m.Parser.ParseFrom(m.Bytes); }),
    new("decode scene unpooled", 0.45,
        () => { for (int i = 0; i < 50; i++) foreach (var m in scenes) { sink = m.Type.Create(); MessageCodec.Decode(m.Bytes, sink); } },
        () => { for (int i = 0; i < 50; i++) foreach (var m in scenes) sink2 = m.Parser.ParseFrom(m.Bytes); }),
    new("encode all", 1,
        () => { foreach (var m in all) MessageCodec.Encode(m.M); },
        () => { foreach (var m in all) m.Theirs.ToByteArray(); }),
];
foreach (var r in races.Where((_, i) => args.Length == 0 || args[0] == i.ToString())) Console.WriteLine(r.Run());
