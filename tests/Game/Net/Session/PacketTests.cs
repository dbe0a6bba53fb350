/*
 * Tests the byte formats of both directions, which differ: outgoing packets carry a sequence
 * number and id, incoming ones an id, part count and part index. Packets are written as hex, so
 * the cases show the exact bytes. The parser is tested alone, then within a connected game, where
 * a corrupt stream must lead to a reconnect.
 */
using CusProtobuf;
using Vorn.Net;

namespace Vorn.Game.Tests;

public class PacketTests
{
    /// <summary>
    /// The length counts everything after itself, so an empty body gives 4. The id 21,622 is
    /// 0x5476, and of 0x1000B only the low 16 bits are written.
    /// </summary>
    [Theory]
    [InlineData(11, null, "0004 0102 000B")]
    [InlineData(21_622, new byte[] { 7, 8 }, "0006 0102 5476 0708")]
    [InlineData(0x1000B, new byte[] { 9 }, "0005 0102 000B 09")]
    public void Outgoing_packet_has_length_sequence_number_and_id_before_the_body(int id, byte[]? body, string expected)
    {
        var package = new PackageForSend(id, body);
        package.SetIndex(0x0102);
        Assert.Equal(expected.Replace(" ", ""), Convert.ToHexString(package.GetBytesForSend()));
    }

    // Each case is placed between two complete messages with id 1. Expected messages are written "id:body".
    [Theory]
    [InlineData("0004 0002 0101", "2:")]
    [InlineData("0006 0002 0301 0A0B  0005 0002 0302 0C  0005 0003 0303 0D", "3:0A0B0C0D")]
    [InlineData("0006 0002 0301 0A0B  0004 0002 0302  0004 0002 0303", "2:0A0B")]
    [InlineData("0005 0002 0301 0A  0005 0002 0302 0B  0005 0004 0101 0C", "4:0C")] // a new message starts
    [InlineData("0005 0002 0302 0A  0005 0002 0303 0B", "")] // first part missing
    [InlineData("0005 0002 0001 0A", "")] // last part missing
    public void Messages_are_the_same_however_the_stream_is_split(string packets, string expected)
    {
        // Length 5, id 1, part 1 of 1, body 7F. The copy after each case shows that the parser
        // finds its place again.
        const string Whole = "0005000101017F";
        var stream = Convert.FromHexString(Whole + packets.Replace(" ", "") + Whole);
        // Tries pieces from one byte up to the whole stream, which puts a cut at every position,
        // also inside headers. Each size needs a new parser, as it keeps unfinished data between
        // calls.
        for (var size = 1; size <= stream.Length; size++)
        {
            var messages = new List<string>();
            var parser = new PacketParser(new BodyPool(), (id, body) => messages.Add($"{id}:{Convert.ToHexString(body)}"));
            foreach (var piece in stream.Chunk(size)) parser.Read(piece);
            Assert.Equal(["1:7F", .. expected.Length > 0 ? [expected] : Array.Empty<string>(), "1:7F"], messages);
        }
    }

    [Fact]
    public void Corrupt_stream_closes_the_link_and_triggers_a_reconnect()
    {
        using var game = new ConnectedGame();
        // A length of 3 can't cover the id, count and index, which take four bytes. The last six
        // bytes look like a complete packet, but nothing after the error may be queued.
        game.Links[0].Write([0, 3, 0, 1, 1, 1, 0, 4, 0, 1, 1, 1]);
        game.Step();
        Assert.True(game.Links[0].IsClosed);
        Assert.Equal(["The connection to the server is closed: a packet is shorter than its header"], game.Stage.Errors);
        Assert.Equal(0, NetworkManager.Instance.GetCacheMessageCount());
        // Lasts 130 frames, in which exactly one reconnect request must go out.
        game.Step(13);
        Assert.Single(game.TimesOf(EProtocol.ReconnectReq));
    }

    [Fact]
    public void Numbers_convert_to_little_endian_bytes()
    {
        // The low byte comes first here, unlike in packet headers.
        Assert.Equal([0x34, 0x12], TypeConvert.UInt16ToBytes(0x1234));
        Assert.Equal([0xFE, 0xFF], TypeConvert.Int16ToBytes(-2));
        Assert.Equal([0x78, 0x56, 0x34, 0x12], TypeConvert.Int32ToBytes(0x12345678));
        var date = new DateTime(2026, 1, 2, 3, 4, 5, DateTimeKind.Utc);
        Assert.Equal(date, DateTime.FromBinary(BitConverter.ToInt64(TypeConvert.DatatimeToBytes(date))));
        Assert.Equal("é"u8.ToArray(), TypeConvert.CharsToBytes(['é']));
    }
}
