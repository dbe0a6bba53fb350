/*
 * Pins the exact bytes of the message format, written as spaced hex. Written holds pairs that must
 * match in both directions, and the other two theories give bytes that are valid but not
 * canonical, and bytes that must be refused. Rewrite joins both halves of the codec: it decodes
 * the bytes and encodes the result, so the tests can compare text with text.
 */
using CusProtobuf;

namespace Vorn.Protocol.Tests;

public sealed class WireTests
{
    /// <summary>
    /// Presence, not value, decides what is written: an explicit 0, an empty string and a "nil"
    /// equal to the default all appear. Some members, such as those of PVector3, are written even
    /// when not set. A negative int is extended to 64 bits and takes ten bytes, and 300 becomes AC
    /// 02, since 0x2C + 2 * 128 = 300.
    /// </summary>
    public static readonly TheoryData<string, Message> Written = new()
    {
        { "", new PCollectProp() },
        { "08 00", new ProposeRsp() },
        { "08 00", new PCollectProp { collectId = 0 } },
        { "08 FF FF FF FF FF FF FF FF FF 01", new PCollectProp { collectId = -1 } },
        { "20 FF FF FF FF FF FF FF FF FF 01", new PCollectProp { totemOccupantNumSpecified = true } },
        { "32 00", new PCollectProp { guildName = "" } },
        { "32 03 6E 69 6C", new PCollectProp { guildName = "nil" } },
        { "0A 06 E7 8E A9 E5 AE B6", new ProposeEle { nick = "玩家" } },
        { "18 FF FF FF FF 0F", new ProposeEle { beginTime = uint.MaxValue } },
        { "08 FF FF FF FF FF FF FF FF FF 01", new PFighterProp { hpmax = ulong.MaxValue } },
        { "08 03 08 05", new PartnerHonorListRsp { honorList = { 3, 5 } } },
        { "28 AC 02", new DelRoleRsp { roleId = 300 } },
        { "B8 01 07", new PPlayerProp { serverId = 7 } },
        { "0D 00 00 80 3F 15 00 00 00 00 1D 00 00 00 C0", new PVector3 { x = 1, z = -2 } },
        { "71 00 00 00 00 00 00 F8 3F", new SkillLvlECont { costRate = 1.5 } },
        { "0A 03 0A 01 41 0A 00 10 02", new GetGuestListRsp { guestList = { new() { nick = "A" }, new() }, guestCount = 2 } },
    };

    [Theory]
    [MemberData(nameof(Written))]
    public void Message_encodes_to_and_decodes_from_the_expected_bytes(string bytes, Message message)
    {
        Assert.Equal(bytes, ToHex(message));
        // Decoding is checked through the bytes written again, so no comparison of message objects
        // is needed.
        Assert.Equal(bytes, Rewrite(message.MessageType, bytes));
    }

    /// <summary>
    /// In 81 80 80 80 10 the last byte adds 2 to the power of 32, which does not fit into the
    /// field, so 1 remains. In the merged message the later empty record 42 00 does not clear the
    /// 08 07 read before it.
    /// </summary>
    [Theory]
    // Fields may come in any order; the last value wins.
    [InlineData(nameof(ProposeEle), "10 05 0A 01 41 10 06", "0A 01 41 10 06")]
    // Repeated numbers may be packed, unpacked, or a mix of both.
    [InlineData(nameof(PartnerHonorListRsp), "0A 02 03 05 08 01 0A 00 0A 01 02", "08 03 08 05 08 01 08 02")]
    // An embedded message that occurs twice is merged.
    [InlineData(nameof(PActorPropUpdate), "12 04 42 02 08 07 12 03 0A 01 41 12 02 42 00", "08 00 12 07 0A 01 41 42 02 08 07")]
    // Overlong varints are accepted, and values too wide for the field are truncated.
    [InlineData(nameof(ProposeEle), "90 00 81 80 00", "10 01")]
    [InlineData(nameof(ProposeEle), "18 81 80 80 80 10", "18 01")]
    // Unknown fields are preserved and written last: field 99 in every wire type, and a group.
    [InlineData(nameof(ProposeRsp), "98 06 80 00 9A 06 01 41 08 07 9D 06 01 02 03 04 99 06 01 02 03 04 05 06 07 08",
        "08 07 98 06 80 00 9A 06 01 41 9D 06 01 02 03 04 99 06 01 02 03 04 05 06 07 08")]
    [InlineData(nameof(ProposeRsp), "9B 06 08 01 13 14 9C 06 08 07", "08 07 9B 06 08 01 13 14 9C 06")]
    public void Non_canonical_encodings_are_accepted(string type, string bytes, string rewritten) =>
        Assert.Equal(rewritten, Rewrite(Find(type), bytes));

    /// <summary>
    /// The cases include numbers cut short, an eleven-byte varint, field number 0, and a wire type
    /// that does not fit the field. Groups fail when they are closed without being opened, never
    /// closed, or closed by another field number, as 13 is by 1C. Lengths fail when they exceed the
    /// bytes left, and a packed number may not run past its list: in 0A 02 03 85 01 the list ends
    /// after 85.
    /// </summary>
    [Theory]
    [InlineData(nameof(ProposeRsp), "08")]
    [InlineData(nameof(ProposeRsp), "08 80")]
    [InlineData(nameof(ProposeRsp), "08 80 80 80 80 80 80 80 80 80 80 00")]
    [InlineData(nameof(ProposeRsp), "08 01 00")]
    [InlineData(nameof(ProposeRsp), "01 01 02 03 04 05 06 07 08")]
    [InlineData(nameof(ProposeRsp), "80 80 80 80 80 01")]
    [InlineData(nameof(ProposeRsp), "0D 01 02 03 04")]
    [InlineData(nameof(ProposeRsp), "14")]
    [InlineData(nameof(ProposeRsp), "16")]
    [InlineData(nameof(ProposeRsp), "13 08 01")]
    [InlineData(nameof(ProposeRsp), "13 08 01 1C")]
    [InlineData(nameof(ProposeRsp), "11 01 02 03")]
    [InlineData(nameof(ProposeRsp), "12 FF FF FF FF FF FF FF FF FF 01")]
    [InlineData(nameof(ProposeEle), "0A 02 41")]
    [InlineData(nameof(PartnerHonorListRsp), "0A 02 03 85 01")]
    [InlineData(nameof(PVector3), "0D 00 00 80")]
    // The embedded message ends in the middle of a varint, while the outer message continues.
    [InlineData(nameof(GetGuestListRsp), "0A 01 0A 01 41 10 02")]
    [InlineData(nameof(PActorPropUpdate), "12 03 42 01 08 07")]
    public void Broken_bytes_are_refused(string type, string bytes) =>
        Assert.Throws<BrokenMessageException>(() => Rewrite(Find(type), bytes));

    /// <summary>
    /// Single throws unless exactly one type has the name, so a wrong name can't pass unnoticed.
    /// </summary>
    static MessageType Find(string name) => MessageTypes.All.Single(type => type.Name == name);

    static string Rewrite(MessageType type, string bytes)
    {
        var message = type.Create();
        // Convert.FromHexString does not accept spaces, so they are removed first.
        MessageCodec.Decode(Convert.FromHexString(bytes.Replace(" ", "")), message);
        return ToHex(message);
    }

    /// <summary>
    /// BitConverter gives uppercase pairs joined by hyphens, such as AC-02, and an empty string for
    /// no bytes, which matches the first pair in Written.
    /// </summary>
    static string ToHex(Message message) => BitConverter.ToString(MessageCodec.Encode(message)).Replace('-', ' ');
}
