/*
 * Checks that a message member keeps its presence apart from its value: an absent member reads as
 * its default, and marking it present or absent affects the value only as far as the tests state.
 */
using CusProtobuf;

namespace Vorn.Protocol.Tests;

public sealed class MemberTests
{
    [Fact]
    public void Absent_member_reads_as_its_default_and_can_be_marked_present()
    {
        var props = new PPlayerProp();
        Assert.Equal((-1, "nil", "", 0), (props.teamId, props.guildName, props.nick, props.level));
        Assert.False(props.teamIdSpecified || props.guildNameSpecified || props.ShouldSerializenick() || props.levelSpecified);

        // Marking the members present leaves their defaults in place, so -1 and "nil" now count as
        // set values.
        props.teamIdSpecified = props.guildNameSpecified = props.nickSpecified = props.levelSpecified = true;
        Assert.Equal((-1, "nil", "", 0), (props.teamId, props.guildName, props.nick, props.level));
        Assert.True(props.teamIdSpecified && props.guildNameSpecified && props.ShouldSerializenick() && props.levelSpecified);
    }

    [Fact]
    public void Marking_a_member_present_keeps_an_existing_value()
    {
        var props = new PPlayerProp { teamId = 5, guildName = "A" };
        props.teamIdSpecified = props.guildNameSpecified = true;
        Assert.Equal((5, "A"), (props.teamId, props.guildName));

        // Setting the flag to false and calling the Reset method have the same effect: the value
        // is dropped and the default returns.
        props.teamIdSpecified = false;
        props.ResetguildName();
        Assert.Equal((-1, "nil"), (props.teamId, props.guildName));
        Assert.False(props.teamIdSpecified || props.guildNameSpecified);
    }

    [Fact]
    public void Unknown_field_storage_is_created_on_demand()
    {
        var message = new ProposeRsp();
        Assert.Null(message.GetExtensionObject(false));
        // Arguments are evaluated from left to right, so the call with true creates the object
        // before the call with false looks for it.
        Assert.Same(message.GetExtensionObject(true), message.GetExtensionObject(false));
    }
}
