using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>The meaning of the number that <see cref="OnLineItemData.IsItemCanBePickedByPlayer"/> returns.</summary>
enum PickVerdict
{
    Allowed,
    AlreadyRequested,
    NoPlayer,
    BagFull,
    OwnedByOthers,
    QualityFiltered,
}

/// <summary>A dropped item.</summary>
[ForScripts]
public sealed class OnLineItemData(uint uid, PActorPropSet? actorSet) : ActorData(uid, actorSet)
{
    const int Weapon = 6;

    public override EActorType ActorType => EActorType.Item;

    /// <summary>1 is white, 2 blue, 3 purple; the higher grades are always picked up.</summary>
    public int Quality { get; set; }

    public int ItemEContType { get; set; }

    /// <summary>The bag that the item goes to; -1 if its type has none.</summary>
    public int BagType => Shared.Of<Bags>().ITEM_TYPE_TO_BAG_TYPE_MAP.GetValueOrDefault(ItemEContType, -1);

    public override void SetBaseInfo()
    {
        Height = 0.5f;
        ReadName();
        Quality = (int)ItemTable.GetQua(ItemID);
        ItemEContType = (int)ItemTable.GetType(ItemID);
    }

    public bool IsWeapon() => ItemEContType == Weapon;

    /// <summary>Returns the four corner colours of the name label's gradient.</summary>
    public string[] GetTextColor()
    {
        var (top, bottom) = Quality switch
        {
            2 => ("#2a94f7", null),
            3 => ("#cc54f9", null),
            4 => ("#fcc226", null),
            5 => ("#eb3838", null),
            6 => ("#f653d2", null),
            7 => ("#ef824c", "#fcc10f"),
            8 => ("#fe149c", "#fcc10f"),
            _ => ("#fcf7f6", null),
        };
        return [top, top, bottom ?? top, bottom ?? top];
    }

    /// <summary>Returns 0 if the item may be picked up, otherwise the first <see cref="PickVerdict"/> against it.</summary>
    /// <param name="isByAI">Automatic pick-up, which also obeys the player's quality filter.</param>
    public int IsItemCanBePickedByPlayer(bool isByAI) => (int)Judge(isByAI);

    internal override void ReadName() => NickName = ItemTable.GetName(ItemID);

    PickVerdict Judge(bool isByAI)
    {
        if (isPick) return PickVerdict.AlreadyRequested;
        if (ActorManager.Instance.Player is not { } player) return PickVerdict.NoPlayer;
        if (player.CheckBagFull(BagType)) return PickVerdict.BagFull;
        if (!IsPickItemBelongToMe()) return PickVerdict.OwnedByOthers;
        return isByAI && !IsPickItemQualityEnough() ? PickVerdict.QualityFiltered : PickVerdict.Allowed;
    }

    bool IsPickItemBelongToMe() => OwnerUidList is null or [] || OwnerUidList.Contains(UserDataManager.Instance.DBID);

    bool IsPickItemQualityEnough() => !IsWeapon() || Quality switch
    {
        1 or 2 => GameSetting.GetWhiteAndBluePickState() == 1,
        3 => GameSetting.GetPurplePickState() == 1,
        _ => true,
    };

    sealed class Bags
    {
        /// <summary>Lists pairs: the id of a constant that lists item types, and the bag for those types.</summary>
        const int BagsConstant = 43000;

        public readonly Dictionary<int, int> ITEM_TYPE_TO_BAG_TYPE_MAP = SetItemBagMap();

        static Dictionary<int, int> SetItemBagMap()
        {
            var map = new Dictionary<int, int>();
            var pairs = ConstText.List(BagsConstant);
            for (var i = 0; i + 1 < pairs.Length; i += 2)
            {
                if (ConstText.ToInt(BagsConstant, pairs[i]) is not { } types) continue;
                if (ConstText.ToInt(BagsConstant, pairs[i + 1]) is not { } bag) continue;
                foreach (var type in ConstText.Ids(types)) map.TryAdd(type, bag);
            }
            return map;
        }
    }
}
