/*
 * Merges the fighter, item, monster, snare and collect sections into one actor record, with one
 * Apply overload for each. A null section changes nothing, and a member whose Specified flag is
 * off keeps its stored value, so a partial update can be applied over a full one. The exceptions
 * are the owner lists, the pick flag and the glow, which do not depend on such a flag.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>
/// Copies the present members of a property set's sections into a record. The order matters: a bus handler sees only what was
/// applied before its message. Lists are copied, because the message returns to the pool.
/// </summary>
static class PropSections
{
    public static void Apply(ActorData data, PFighterProp? prop)
    {
        if (prop is null) return;
        if (prop.hpSpecified) data.HP = prop.hp;
        if (prop.hpmaxSpecified) data.MaxHP = prop.hpmax;
        if (prop.mpSpecified) data.MP = prop.mp;
        if (prop.mpmaxSpecified) data.MaxMP = prop.mpmax;
        // A speed that IsSpeed rejects leaves the previous one in force.
        if (prop.movespeedSpecified && IsSpeed(data, prop.movespeed)) data.MoveSpeed = prop.movespeed;
        if (prop.atkspeedSpecified && IsSpeed(data, prop.atkspeed)) data.AttackSpeed = prop.atkspeed;
        if (prop.mountIdSpecified) data.MountID = prop.mountId;
        // This member uses -1 for absent, so 0 counts as a value from the server. Once set,
        // hasServerGlow is not cleared here by a later message that lacks the light.
        if (prop.fowingLightId != -1)
        {
            data.hasServerGlow = true;
            data.FowingLightId = prop.fowingLightId;
        }
        if (prop.fantasyIdSpecified) data.FantasyId = prop.fantasyId;
        if (prop.followerIdSpecified) data.FollowerID = prop.followerId;
        if (prop.campSpecified) data.campID = prop.camp;
        if (prop.invadeSideSpecified) data.invadeID = prop.invadeSide;
        if (prop.escortIdSpecified) data.EscortID = prop.escortId;
        if (prop.babyIdSpecified) data.BabyId = prop.babyId;
        // Only -1 means not dizzy; 0 and any other value that is present switch the state on.
        if (prop.dizzySpecified) data.IsDizzy = prop.dizzy != -1;
        if (prop.intrusionStateSpecified) data.intrusionState = prop.intrusionState;
        if (prop.totemOccpuantSpecified) data.totemOccpuant = prop.totemOccpuant;
        // PlayerSection writes ChModel as well, so if both sections carry a model, the one applied
        // last wins.
        if (prop.morphSpecified) data.ChModel = prop.morph;
        if (prop.assistMonsterIdSpecified) data.AssistMonsterId = prop.assistMonsterId;
        if (prop.assistPlayerIdSpecified) data.AssistPlayerId = prop.assistPlayerId;
        if (prop.honorBadgeSpecified) data.MedalHonorId = prop.honorBadge;
        if (prop.demonKidHaloSpecified) data.BaByHaloId = prop.demonKidHalo;
        if (prop.followerHaloSpecified) data.FollowerHaloId = prop.followerHalo;
        if (prop.flowLightIdSpecified) data.DressFlowLightId = prop.flowLightId;
    }

    public static void Apply(ActorData data, PItemProp? prop)
    {
        if (prop is null) return;
        if (prop.itemIdSpecified) data.ItemID = prop.itemId;
        if (prop.droperUidSpecified) data.DroperUid = prop.droperUid;
        if (prop.itemNumSpecified) data.ItemNum = prop.itemNum;
        // The list is replaced on each item section, even by an empty one. OnLineItemData treats
        // an empty list as an item that anybody may pick up.
        data.OwnerUidList = [.. prop.dropOwners];
        if (prop.stateSpecified) data.ItemState = prop.state;
        // An update of the item ends the pending request, so the pick-up check no longer answers
        // AlreadyRequested.
        data.isPick = false;
    }

    public static void Apply(ActorData data, PMonsterProp? prop)
    {
        if (prop is null) return;
        if (prop.monsterIdSpecified)
        {
            // The type id has to be set before the level, since the row lookup below uses it.
            data.TypeID = prop.monsterId;
            data.MonsterID = prop.monsterId;
            // A row with leveldynamic 0 fixes the level: with 40 in the table and 55 in the
            // message, the result is 40. With another leveldynamic, or without a row, the
            // message's 55 is used.
            data.Level = MonsterTable.GetMonsEContByID(data.TypeID) is { leveldynamic: 0 } row ? (int)row.level : prop.level;
            // The guild boss level is read only along with a monster id, and a negative one is
            // ignored.
            if (prop is { guildBossLvlSpecified: true, guildBossLvl: >= 0 }) data.GuildBossLvl = prop.guildBossLvl;
        }
        if (prop.bossIdSpecified) data.BossId = prop.bossId;
        if (prop.createTimeSpecified) data.CreateTime = prop.createTime;
    }

    public static void Apply(ActorData data, PSnareProp? prop)
    {
        // The node id has no check of its own; it is taken only together with a snare id.
        if (prop is { snareIdSpecified: true })
        {
            data.snareID = prop.snareId;
            data.nodeId = prop.nodeId;
        }
    }

    public static void Apply(ActorData data, PCollectProp? prop)
    {
        if (prop is null) return;
        if (prop.collectIdSpecified) data.collectID = prop.collectId;
        if (prop.totemIdSpecified) data.totemId = prop.totemId;
        if (prop.totemOccupantNumSpecified) data.totemOccupantNum = prop.totemOccupantNum;
        // This id is kept apart from BossId, which the monster section fills.
        if (prop.bossIdSpecified) data.collectBossId = prop.bossId;
        if (prop.guildNameSpecified) data.collectguildName = prop.guildName;
        data.collectOwners = [.. prop.collectOwners];
    }

    /// <summary>A speed that is not a number would spread to the actor's position and its animation clock.</summary>
    static bool IsSpeed(ActorData data, float speed)
    {
        // NaN and both infinities are logged and refused, while zero and negative speeds pass.
        if (!float.IsFinite(speed)) CustomDebug.LogErrorFormat("Ignored the speed {0} of actor {1}.", speed, data.GUID);
        return float.IsFinite(speed);
    }
}
