/*
 * Feeds the message codec damaged bytes and input at its limits for length, record count and
 * depth. The first test corrupts encoded samples of every message type and demands either
 * BrokenMessageException or a message that round-trips, within a memory budget. The limit tests
 * accept input exactly at a limit and refuse it one step beyond. Decoding then throws
 * BrokenMessageException, whereas encoding an oversized message throws InvalidOperationException.
 */
using CusProtobuf;
using Vorn.Oracle;

namespace Vorn.Protocol.Tests;

public sealed class HostileInputTests
{
    /// <summary>Corrupted bytes must either be rejected or decode to a message that round-trips.</summary>
    [Fact]
    public void Corrupted_messages_are_decoded_or_rejected_with_bounded_allocation()
    {
        // The budget grows with the input: 20 bytes may cost less than 16,384 + 20,000 = 36,384
        // bytes. A length or count claimed by a short input can thus not cause a large allocation
        // unnoticed.
        const int Inputs = 100_000, MaxAllocationPerByte = 1000, Allowance = 16 * 1024;
        var samples = new Samples(seed: 2);
        var messages = MessageTypes.All.Select(type => (Type: type, Bytes: MessageCodec.Encode(samples.Make(type)))).ToArray();
        // The fixed seed repeats the same damage on every run, so a failure can be reproduced.
        var random = new Random(3);
        int refused = 0;
        for (int i = 0; i < Inputs; i++)
        {
            var (type, bytes) = messages[i % messages.Length];
            byte[] input = Corrupt(bytes, random);
            // Measured around Read alone, so the copy made by Corrupt does not count, but the
            // message and a thrown exception do.
            long before = GC.GetAllocatedBytesForCurrentThread();
            var message = Read(type, input);
            long used = GC.GetAllocatedBytesForCurrentThread() - before;
            Assert.True(used < Allowance + MaxAllocationPerByte * input.Length,
                $"{type}: {used} bytes for {Convert.ToHexString(input)}");

            if (message is null) refused++;
            else AssertRoundTrips(message);
        }
        // Guards the test itself: if nearly all inputs were refused or nearly all accepted, one of
        // the two paths would hardly be tested.
        Assert.InRange(refused, Inputs / 10, Inputs * 9 / 10);
    }

    /// <summary>
    /// Returns null only for BrokenMessageException; any other exception escapes and fails the
    /// test.
    /// </summary>
    static Message? Read(MessageType type, byte[] input)
    {
        var message = type.Create();
        try
        {
            MessageCodec.Decode(input, message);
            return message;
        }
        catch (BrokenMessageException)
        {
            return null;
        }
    }

    static void AssertRoundTrips(Message message)
    {
        byte[] written = MessageCodec.Encode(message);
        var again = message.MessageType.Create();
        MessageCodec.Decode(written, again);
        // Compares the two encodings with each other and not with the damaged input, because
        // accepted input need not be canonical and may be written differently.
        Assert.Equal(written, MessageCodec.Encode(again));
    }

    /// <summary>
    /// Makes one to three changes to a copy, each an insertion, an overwrite or a removal with
    /// about equal chance.
    /// </summary>
    static byte[] Corrupt(byte[] bytes, Random random)
    {
        var damaged = bytes.ToList();
        for (int changes = random.Next(1, 4); changes > 0; changes--)
        {
            int at = random.Next(damaged.Count + 1);
            // 0xFF is favored because its high bit continues a varint, which leads to overlong
            // numbers and huge lengths.
            byte value = (byte)(random.Next(3) == 0 ? 0xFF : random.Next(256));
            // The position may be one past the end, where only an insertion is possible. This also
            // covers an empty message, for which that is the only position.
            if (at == damaged.Count || random.Next(3) == 0) damaged.Insert(at, value);
            else if (random.Next(2) == 0) damaged[at] = value;
            else damaged.RemoveRange(at, random.Next(1, damaged.Count - at + 1));
        }
        return [.. damaged];
    }

    [Fact]
    public void A_message_may_be_as_long_as_the_limit()
    {
        // The string fills the limit, minus its tag and length prefix.
        var message = new ProposeEle { nick = new string('A', MessageCodec.MaxLength - 5) };
        byte[] longest = MessageCodec.Encode(message);
        Assert.Equal(MessageCodec.MaxLength, longest.Length);
        Assert.Equal(message.nick, MessageCodec.Decode<ProposeEle>(longest).nick);

        // The two added bytes are a valid field, 2 with the value 0, so only the length can be the
        // reason for refusal.
        Assert.Throws<BrokenMessageException>(() => MessageCodec.Decode<ProposeEle>([.. longest, 0x10, 0]));
        message.nick += "A";
        Assert.Throws<InvalidOperationException>(() => MessageCodec.Encode(message));
    }

    [Fact]
    public void A_message_may_hold_as_many_records_as_the_limit()
    {
        // 0x0A, 0 is field 1 with an empty record, the smallest one possible, and each adds an
        // actor.
        byte[] records = [.. Enumerable.Repeat<byte[]>([0x0A, 0], MessageCodec.MaxRecords).SelectMany(record => record)];
        Assert.Equal(MessageCodec.MaxRecords, MessageCodec.Decode<EnterViewRsp>(records).actors.Count);
        Assert.Throws<BrokenMessageException>(() => MessageCodec.Decode<EnterViewRsp>([.. records, 0x0A, 0]));
    }

    [Fact]
    public void Records_and_groups_may_be_as_deep_as_the_limit()
    {
        byte[] deepest = [];
        // Wraps from the inside out: the first pass gives 0A 00, the second 0A 02 0A 00.
        for (int depth = 0; depth < MessageCodec.MaxDepth; depth++) deepest = Enclose(deepest);
        var message = new Nested();
        MessageCodec.Decode(deepest, message);
        Assert.Equal(deepest, MessageCodec.Encode(message));
        Assert.Throws<BrokenMessageException>(() => MessageCodec.Decode(Enclose(deepest), new Nested()));
        Assert.Throws<InvalidOperationException>(() => MessageCodec.Encode(new Nested { Inner = message }));

        byte[] groups = new byte[2 * MessageCodec.MaxDepth];
        // 0x13 opens a group with field number 2 and 0x14 closes it. Nested does not know this
        // field, so the limit must also hold while unknown data is skipped over.
        groups.AsSpan(0, MessageCodec.MaxDepth).Fill(0x13);
        groups.AsSpan(MessageCodec.MaxDepth).Fill(0x14);
        MessageCodec.Decode(groups, new Nested());
        Assert.Throws<BrokenMessageException>(() => MessageCodec.Decode([0x13, .. groups, 0x14], new Nested()));
    }

    /// <summary>
    /// Writes the record as field 1, with a length of one byte below 128 and of two bytes up to
    /// 16,383. A length of 300 becomes AC 02.
    /// </summary>
    static byte[] Enclose(byte[] record) => record.Length < 0x80
        ? [0x0A, (byte)record.Length, .. record]
        : [0x0A, (byte)(record.Length | 0x80), (byte)(record.Length >> 7), .. record];

    /// <summary>A recursive message type; the game's schemas currently have none.</summary>
    sealed class Nested : Message
    {
        public Nested? Inner;

        public override MessageType MessageType => throw new NotSupportedException();

        /// <summary>
        /// ReadRecord also reads the tag that follows the record. A tag of 0 means the end of the
        /// input; anything else is kept as unknown.
        /// </summary>
        protected override int ReadMembers(ref MessageReader reader, int at)
        {
            at = reader.ReadTag(at, out uint tag);
            if (tag == 0x0A) at = reader.ReadRecord(at, Inner = new Nested(), out tag);
            return tag == 0 ? at : reader.KeepUnknown(at, this, false, ref tag);
        }

        /// <summary>
        /// A null Inner writes nothing, which is what ends the nesting when the deepest message is
        /// encoded.
        /// </summary>
        protected override void WriteMembers(ref MessageWriter writer) => writer.Write(0x0A, Inner);

        protected override void ResetMembers(MessagePool pool) => throw new NotSupportedException();
    }
}
