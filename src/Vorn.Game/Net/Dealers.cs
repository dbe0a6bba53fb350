/*
 * Gives message classes a static way back to the object pool. Most dealers are empty and merely
 * fix the type argument of Dealer, whose OnRecycle hands the message to the pool for reset and
 * storage. PickUpRspDealer adds an overload for a second message class, and
 * OnNickNameChangeRspDealer carries out the steps itself. Null is ignored throughout.
 */
using CusProtobuf;
using Vorn.Protocol;

namespace Vorn.Net;

/// <summary>
/// Recycles a message. Call it once per message and keep no reference to the message or its nested messages afterwards.
/// Nested messages return to the pool, every member is reset to its default (lists are cleared and kept), and then the
/// message itself returns to the pool.
/// </summary>
public abstract class Dealer<T> where T : Message
{
    /// <summary>
    /// The pool may hand the same object out again for a later message, so a reference kept by the
    /// caller would then show that message's data.
    /// </summary>
    public static void OnRecycle(T? message)
    {
        if (message is not null) ClassLibrary.InsPool.Return(message);
    }
}

/// <summary>
/// The inherited static is called through the dealer's name: AddExpRspDealer.OnRecycle runs
/// Dealer&lt;AddExpRsp&gt;.OnRecycle.
/// </summary>
public sealed class AddExpRspDealer : Dealer<AddExpRsp>;
public sealed class ChangeNameRspDealer : Dealer<ChangeNameRsp>;
public sealed class EnterDupRspDealer : Dealer<EnterDupRsp>;
public sealed class EnterViewRspDealer : Dealer<EnterViewRsp>;
public sealed class LeaveViewRspDealer : Dealer<LeaveViewRsp>;
public sealed class PActorDamageInfoDealer : Dealer<PActorDamageInfo>;
public sealed class PActorDamageListDealer : Dealer<PActorDamageList>;
public sealed class PActorDealer : Dealer<PActor>;
public sealed class PActorPropSetDealer : Dealer<PActorPropSet>;
public sealed class PActorPropUpdateDealer : Dealer<PActorPropUpdate>;
public sealed class PAvatarDealer : Dealer<PAvatar>;
public sealed class PBuffInfoDealer : Dealer<PBuffInfo>;
public sealed class PCollectPropDealer : Dealer<PCollectProp>;
public sealed class PCommonPropDealer : Dealer<PCommonProp>;
public sealed class PDelBuffDealer : Dealer<PDelBuff>;
public sealed class PFighterBuffInfoDealer : Dealer<PFighterBuffInfo>;
public sealed class PFighterBuffListDealer : Dealer<PFighterBuffList>;
public sealed class PFighterPropDealer : Dealer<PFighterProp>;
public sealed class PItemPropDealer : Dealer<PItemProp>;
public sealed class PMonsterPropDealer : Dealer<PMonsterProp>;
public sealed class PPlayerPropDealer : Dealer<PPlayerProp>;
public sealed class PSkillCdDealer : Dealer<PSkillCd>;
public sealed class PSnarePropDealer : Dealer<PSnareProp>;
public sealed class PVector3Dealer : Dealer<PVector3>;
public sealed class RoleSexChangedRspDealer : Dealer<RoleSexChangedRsp>;
public sealed class SetPkModeRspDealer : Dealer<SetPkModeRsp>;
public sealed class SkillCdRspDealer : Dealer<SkillCdRsp>;
public sealed class StartMoveRspDealer : Dealer<StartMoveRsp>;
public sealed class StopMoveRspDealer : Dealer<StopMoveRsp>;
public sealed class SyncActorDamageRspDealer : Dealer<SyncActorDamageRsp>;
public sealed class SyncActorDieRspDealer : Dealer<SyncActorDieRsp>;
public sealed class SyncActorPropRspDealer : Dealer<SyncActorPropRsp>;
public sealed class SyncActorReliveRspDealer : Dealer<SyncActorReliveRsp>;
public sealed class SyncAddBuffRspDealer : Dealer<SyncAddBuffRsp>;
public sealed class SyncCastBuffRspDealer : Dealer<SyncCastBuffRsp>;
public sealed class SyncCastSkillRspDealer : Dealer<SyncCastSkillRsp>;
public sealed class SyncCastTriggerSkillRspDealer : Dealer<SyncCastTriggerSkillRsp>;
public sealed class SyncDelBuffRspDealer : Dealer<SyncDelBuffRsp>;
public sealed class SyncRushRspDealer : Dealer<SyncRushRsp>;
/// <summary>
/// The type argument decides what is recycled, not the dealer's name: SetIdleRsp, StartKnockRsp and
/// StartStandRsp have no Sync prefix.
/// </summary>
public sealed class SyncSetIdleRspDealer : Dealer<SetIdleRsp>;
public sealed class SyncStartKnockRspDealer : Dealer<StartKnockRsp>;
public sealed class SyncStartStandRspDealer : Dealer<StartStandRsp>;
public sealed class SyncUpdateBuffRspDealer : Dealer<SyncUpdateBuffRsp>;
public sealed class TeleportPosRspDealer : Dealer<TeleportPosRsp>;
public sealed class TitleUpLevelRspDealer : Dealer<TitleUpLevelRsp>;
public sealed class WeddingCheerAllRspDealer : Dealer<WeddingCheerAllRsp>;

/// <summary>Also recycles <see cref="PickUpListRsp"/>.</summary>
public sealed class PickUpRspDealer : Dealer<PickUpRsp>
{
    /// <summary>
    /// The base class must be named here, since a plain OnRecycle(message) would call this overload
    /// again without end. A PickUpRsp argument does not fit this overload and so reaches the
    /// inherited one.
    /// </summary>
    public static void OnRecycle(PickUpListRsp? message) => Dealer<PickUpListRsp>.OnRecycle(message);
}

/// <summary>
/// Does not derive from Dealer, because the pool's Return resets and stores in one call and leaves
/// no moment in between to set nickName.
/// </summary>
public sealed class OnNickNameChangeRspDealer
{
    /// <summary>Unlike other recyclers, leaves a member (nickName) set to an empty string instead of unset.</summary>
    public static void OnRecycle(OnNickNameChangeRsp? message)
    {
        if (message is null) return;
        message.Reset(ClassLibrary.InsPool);
        // Must follow Reset, which would unset the name again, and precede the recycling, after
        // which the object may already belong to another message.
        message.nickName = "";
        // Stores the object as it is, without a second reset, so the empty name survives until the
        // next use.
        ClassLibrary.RecycleInstance(message);
    }
}
