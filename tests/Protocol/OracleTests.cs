/*
 * Compares the codec with Google.Protobuf for each message type and sample shape, first in writing
 * and then in reading.
 */
using Google.Protobuf;
using Vorn.Oracle;

namespace Vorn.Protocol.Tests;

public sealed class OracleTests
{
    /// <summary>Google.Protobuf, given the same schemas, must read and write the same bytes.</summary>
    [Fact]
    public void Every_message_type_matches_the_reference_codec()
    {
        var samples = new Samples(seed: 1);
        foreach (var type in MessageTypes.All)
        {
            for (int shape = 0; shape < Samples.Shapes; shape++)
            {
                byte[] ours = MessageCodec.Encode(samples.Make(type, shape));
                // The reference parses our bytes and writes them again, so a field it orders or
                // encodes differently shows up as a difference.
                byte[] theirs = ReferenceDescriptors.Find(type.Name).Parser.ParseFrom(ours).ToByteArray();
                Assert.True(ours.AsSpan().SequenceEqual(theirs), $"{type}: the other codec writes other bytes");

                var read = type.Create();
                // The bytes are known to be equal by now, so a failure here points to our decoder.
                MessageCodec.Decode(theirs, read);
                Assert.True(theirs.AsSpan().SequenceEqual(MessageCodec.Encode(read)), $"{type}: reading changes the message");
            }
        }
    }
}
