using CusProtobuf;

namespace Vorn.Core;

readonly record struct WeddingPartner(string? Nick, int Career, long PlayerId)
{
    /// <summary>Returns null for a slot other than 0 and 1.</summary>
    public static WeddingPartner? InSlot(WeddingEle couple, int slot) => slot switch
    {
        0 => new WeddingPartner(couple.nick1, couple.roleType1, couple.playerId1),
        1 => new WeddingPartner(couple.nick2, couple.roleType2, couple.playerId2),
        _ => null,
    };
}
