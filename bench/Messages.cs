/*
 * Races our message codec against Google.Protobuf at reading and writing. Run makes the samples up
 * front, and each Sample holds one message in the forms that both sides need, so that the races
 * time little but the codecs. Our side reads either into new messages or into pooled ones, while
 * theirs makes a new message each time.
 */
using CusProtobuf;
using Google.Protobuf;
using Vorn.Oracle;
using Vorn.Protocol;

namespace Vorn.Bench;

/// <summary>Our codec against Google.Protobuf, on the same messages and schemas.</summary>
static class Messages
{
    /// <summary>The pooled messages that arrive many times a second while the player is in a scene.</summary>
    static readonly MessageType[] SceneTypes =
    [
        EnterViewRsp.Type, LeaveViewRsp.Type, SkillCdRsp.Type, StartMoveRsp.Type, StopMoveRsp.Type, SyncActorDamageRsp.Type,
        SyncActorDieRsp.Type, SyncActorPropRsp.Type, SyncAddBuffRsp.Type, SyncCastSkillRsp.Type, SyncDelBuffRsp.Type,
        SyncRushRsp.Type, SyncUpdateBuffRsp.Type,
    ];

    public static IEnumerable<Result> Run()
    {
        var all = MakeSamples(MessageTypes.All, 1, texts: true);
        var scene = MakeSamples(SceneTypes, 100, texts: true);
        // Each string read is a new object, even in a recycled message, so only samples without
        // strings can be held to reading without allocation.
        var plain = MakeSamples(SceneTypes, 100, texts: false);
        var pool = new MessagePool();
        Race[] races =
        [
            new("read messages of all kinds", 0.6, () => ReadNew(all), () => ReadTheirs(all)),
            new("write messages of all kinds", 0.6, () => Write(all), () => WriteTheirs(all)),
            new("read and recycle scene messages", 0.6, () => ReadPooled(scene, pool), () => ReadTheirs(scene)),
            new("read and recycle scene messages without strings", 0.6, () => ReadPooled(plain, pool), () => ReadTheirs(plain))
            {
                MustNotAllocate = true,
            },
        ];
        // SelectMany is lazy: the samples exist by now, but each race runs only when the caller
        // reaches its results.
        return races.SelectMany(race => race.Run());
    }

    static Sample[] MakeSamples(IEnumerable<MessageType> types, int count, bool texts)
    {
        var samples = new Samples(seed: 1, texts);
        // Repeats the whole list of types instead of each type in turn, so A and B twice become A,
        // B, A, B and the kinds stay mixed. The 13 scene types make 1,300 samples.
        return [.. Enumerable.Repeat(types, count).SelectMany(types => types).Select(type => new Sample(samples.Make(type)))];
    }

    static void ReadNew(Sample[] samples)
    {
        foreach (var sample in samples) MessageCodec.Decode(sample.Bytes, sample.Type.Create());
    }

    static void ReadPooled(Sample[] samples, MessagePool pool)
    {
        foreach (var sample in samples)
        {
            // The message goes back to the pool before the next sample is read, so later samples
            // of the same type can reuse it. Nothing may hold on to it after Return.
            var message = pool.Take(sample.Type);
            MessageCodec.Decode(sample.Bytes, message, pool);
            pool.Return(message);
        }
    }

    static void ReadTheirs(Sample[] samples)
    {
        foreach (var sample in samples) sample.Parser.ParseFrom(sample.Bytes);
    }

    static void Write(Sample[] samples)
    {
        foreach (var sample in samples) MessageCodec.Encode(sample.Ours);
    }

    static void WriteTheirs(Sample[] samples)
    {
        foreach (var sample in samples) sample.Theirs.ToByteArray();
    }

    sealed class Sample(Message message)
    {
        public readonly Message Ours = message;
        public readonly MessageType Type = message.MessageType;
        public readonly byte[] Bytes = MessageCodec.Encode(message);
        /// <summary>
        /// Looked up here, so that the search by name stays out of the measured time.
        /// </summary>
        public readonly MessageParser Parser = ReferenceDescriptors.Find(message.MessageType.Name).Parser;
        /// <summary>
        /// Parsed from our own encoding, so both sides write the same content. The lookup and
        /// encoding are repeated because a field initializer can't use other instance fields.
        /// </summary>
        public readonly IMessage Theirs =
            ReferenceDescriptors.Find(message.MessageType.Name).Parser.ParseFrom(MessageCodec.Encode(message));
    }
}
