/*
 * Binds protocol ids and notice ids to closures that unpack a payload and call a handler. The
 * message rows are built with the object and the notice rows in its constructor; Init then
 * registers both tables and Destroy removes them. A server message runs through Route, which
 * decodes the body, calls the handler and recycles the message if the row asks for it. A bus
 * notice runs through ForActor or ForText, which turn its untyped content into an actor or a text,
 * or drop it. Bag and guard commands go straight to instance methods that act on the local player.
 */
using CusProtobuf;
using Vorn.Net;
using Vorn.Protocol;
using static Vorn.Core.AppearanceNotices;
using static Vorn.Core.CombatMessages;
using static Vorn.Core.MotionMessages;
using static Vorn.Core.PlayerMessages;
using static Vorn.Core.VipNotices;
using static Vorn.Core.WorldMessages;
using Notice = Vorn.Core.ENotificationInfo;

namespace Vorn.Core;

/// <summary>
/// Applies the server's messages about actors, and the bus notices that an actor's record has changed. One listener exists per
/// entered map. This class is the routing table: it decodes, recycles and looks up actors for the stateless handlers beside it.
/// </summary>
public sealed class ActorEventListener
{
    const int ExpCaptionText = 310027;

    // Every row is a closure of this listener, so Destroy never removes another listener's handlers.
    readonly MessageHandlers messages = new(
        Pooled<StartMoveRsp>(EProtocol.StartMoveRsp, OnReceiveStartMoveRsp),
        Pooled<StopMoveRsp>(EProtocol.StopMoveRsp, OnReceiveStopMoveRsp),
        Pooled<SyncCastSkillRsp>(EProtocol.SyncCastSkillRsp, OnReceiveSyncCastSkillRsp),
        Pooled<SyncActorDieRsp>(EProtocol.SyncActorDieRsp, OnReceiveSyncActorDieRsp),
        Pooled<StartKnockRsp>(EProtocol.StartKnockRsp, OnReceiveSyncStartKnockRsp),
        Pooled<StartStandRsp>(EProtocol.StartStandRsp, OnReceiveSyncStartStandRsp),
        Pooled<SetIdleRsp>(EProtocol.SetIdleRsp, OnReceiveSyncSetIdleRsp),
        Pooled<SyncActorReliveRsp>(EProtocol.SyncActorReliveRsp, OnReceiveSyncActorReliveRsp),
        Pooled<SyncActorDamageRsp>(EProtocol.SyncActorDamageRsp, OnReceiveSyncDamageRsp),
        Pooled<SyncAddBuffRsp>(EProtocol.SyncAddBuffRsp, OnReceiveSyncAddBuffRsp),
        Pooled<SyncUpdateBuffRsp>(EProtocol.SyncUpdateBuffRsp, OnReceiveSyncUpdateBuffRsp),
        Pooled<SyncDelBuffRsp>(EProtocol.SyncDelBuffRsp, OnReceiveSyncDelBuffRsp),
        Pooled<SyncCastBuffRsp>(EProtocol.SyncCastBuffRsp, AsynOnReceiveSyncCastBuffRsp),
        Pooled<SyncActorPropRsp>(EProtocol.SyncActorPropRsp, OnReceiveActorPropRsp),
        Pooled<SyncRushRsp>(EProtocol.SyncRushRsp, OnReceiveSyncRushRsp),
        Pooled<PickUpRsp>(EProtocol.PickUpItemRsp, OnReceivePickUpItemRsp),
        Pooled<PickUpListRsp>(EProtocol.PickUpItemListRsp, OnReceivePickUpItemListRsp),
        Pooled<SetPkModeRsp>(EProtocol.SetPkModeRsp, OnReceivePkModeRsp),
        Pooled<AddExpRsp>(EProtocol.AddExpRsp, OnReceiveAddExpRsp),
        Pooled<TitleUpLevelRsp>(EProtocol.TitleUpLevelRsp, OnReceiveTitleUpLevelRsp),
        Route<OnNickNameChangeRsp>(
            EProtocol.OnNickNameChangeRsp, OnReceiveNickNameChangeRsp, OnNickNameChangeRspDealer.OnRecycle),
        Pooled<ChangeNameRsp>(EProtocol.ChangeNameRsp, OnReceiveChangeNameRsp),
        Route<RideMountRsp>(EProtocol.RideMountRsp, OnReceiveRideMountRsp),
        Route<DownMountRsp>(EProtocol.DownMountRsp, OnReceiveDownMountRsp),
        Pooled<SkillCdRsp>(EProtocol.SkillCdRsp, OnReceiveSkillCdRsp),
        Route<GetWeddingInfoRsp>(EProtocol.GetWeddingInfoRsp, OnReceiveWeddingInfoRsp),
        Pooled<WeddingCheerAllRsp>(EProtocol.WeddingCheerAllRsp, OnReceiveWeddingCheerAllRsp),
        Route<DupPropInitRsp>(EProtocol.DupPropInitRsp, OnReceiveDupPropInitRsp),
        Route<DupPropUpdateRsp>(EProtocol.DupPropUpdateRsp, OnReceiveDupPropUpdateRsp),
        Route<PlaySpecialEffectRsp>(EProtocol.PlaySpecialEffectRsp, OnReceivePlaySpecialEffectRsp),
        Route<SendFreeVipHonorInfoRsp>(EProtocol.SendFreeVipHonorInfoRsp, OnReceiveFreeVipHonorInfoRsp),
        Pooled<SyncCastTriggerSkillRsp>(EProtocol.SyncCastTriggerSkillRsp, OnSyncCastTriggerSkillRsp),
        Route<DisplayKidRsp>(EProtocol.DisplayKidRsp, OnDisplayKidRsp),
        Route<DemonSoulKidsInfoRsp>(EProtocol.DemonSoulKidsInfoRsp, OnDemonSoulKidsInfoRsp),
        Pooled<RoleSexChangedRsp>(EProtocol.RoleSexChangedRsp, OnReceiveSexChangeRsp));

    /// <summary>
    /// Assigned in the constructor because the command rows refer to instance methods, which a
    /// field initializer may not do.
    /// </summary>
    readonly BusHandlers notices;

    /// <summary>
    /// Only builds the rows; Init registers them. Several notices share ResetShowHudName, so a
    /// change to that handler affects all of those rows. Both bag commands share one method too,
    /// which tells them apart by the command text it receives.
    /// </summary>
    public ActorEventListener() => notices = new BusHandlers
    {
        Messages =
        [
            ForActor(Notice.MountStateChange, ActorMountStateChange),
            ForActor(Notice.FollowerStateChange, ActorFollowerStateChange),
            ForActor(Notice.EscortUpdate, ActorEscortStateChange),
            ForActor(Notice.BabyUpdate, ActorBabyStateChange),
            ForActor(Notice.PetStateChange, PetStateChange),
            ForActor(Notice.PetStateChange2, Pet2StateChange),
            ForActor(Notice.HeadOrBodyOrWeaponStateChange, ActorHeadOrBodyOrWeaponStateChange),
            ForActor(Notice.FootPrintStateChange, ActorFootPrintStateChange),
            ForActor(Notice.WingStateChange, ActorWingStateChange),
            ForActor(Notice.TitleChange, ResetShowHudName),
            ForActor(Notice.NickNameChange, ResetShowHudName),
            ForActor(Notice.guildNameChange, ResetShowHudName),
            ForActor(Notice.HonorChange, ResetShowHudName),
            ForActor(Notice.FreeVipUpdate, ResetShowHudName),
            ForActor(Notice.meidtationState, ResetThinkingState),
            ForActor(Notice.MarryStateChange, ResetShowHudName),
            ForActor(Notice.DizzyChange, DizzyStateStateChange),
            ForActor(Notice.RedNameStateChange, RedNameStateChange),
            ForActor(Notice.DressFlowLightChange, DressFlowLightChange),
            ForActor(Notice.FantasyChange, FantasyChange),
            ForActor(Notice.MedalHonorChange, MedalHonorChange),
            ForActor(Notice.HaloChange, HaloChange),
            ForActor(Notice.MorphStateChange, MorphChange),
            ForActor(Notice.BossDropBelongUpdate, ResetShowHudName),
            ForActor(Notice.OfflineHangupUpdate, ResetShowHudName),
            ForActor(Notice.TypeIDChange, ActorTypeIDChange),
            ForActor(Notice.IntrusionStateChange, ResetShowHudName),
            ForText(Notice.FirstRechargeStatusRsp, FirstRechargeStateUpdate),
            ForText(Notice.SVipInfoChangeRsp, SVipInfoChange),
        ],
        Commands =
        [
            (NoticeCommand.BAG_FULL, PlayerBagStateChange),
            (NoticeCommand.BAG_FULL_CLOSE, PlayerBagStateChange),
            (NoticeCommand.EQUIP_GUARD_UPDATE, EquipGuardUpdate),
        ],
    };

    /// <summary>The caption of gained experience. Setting null makes the next read look the text up again.</summary>
    public static string? expText
    {
        // The table is read only while the stored text is null; later reads return the stored
        // text.
        get => Shared.Of<Captions>().Exp ??= TextTable.GetTextByID(ExpCaptionText);
        set => Shared.Of<Captions>().Exp = value;
    }

    /// <summary>
    /// Pair each call with Destroy on the same listener, which removes the rows registered here.
    /// </summary>
    public void Init()
    {
        // The caption is static and outlives a listener, so without this reset a text cached under
        // an earlier listener could carry over.
        expText = null;
        messages.Register();
        notices.Register();
    }

    /// <summary>
    /// Removes the very rows held in the two fields. Building them again through Route or ForActor
    /// would give new closures, which do not compare equal to the registered ones. The cached
    /// caption stays until the next Init.
    /// </summary>
    public void Destroy()
    {
        messages.Remove();
        notices.Remove();
    }

    /// <summary>
    /// BAG_FULL sets the flag and BAG_FULL_CLOSE clears it. Any other command would clear it as
    /// well, so do not register this method for an unrelated one. Without a local player nothing is
    /// assigned.
    /// </summary>
    public void PlayerBagStateChange(string command) =>
        ActorManager.Instance.Player?.IsBagFull = command == NoticeCommand.BAG_FULL;

    /// <summary>
    /// Does nothing if there is no player, no pet, or an agent of another type, since the cast then
    /// yields null. The command text is not read; the parameter only fits the signature of a
    /// command row.
    /// </summary>
    public void EquipGuardUpdate(string command) => (ActorManager.Instance.Player?.pet?.aiAgent as PetAIAgent)?.UpdatePickState();

    /// <summary>The message returns to the pool afterwards, so the handler must keep no reference to it.</summary>
    static (EProtocol, BaseDelegate<int, byte[]>) Pooled<T>(EProtocol id, Action<T> handle) where T : Message, new() =>
        Route(id, handle, Dealer<T>.OnRecycle);

    /// <summary>
    /// Pairs the id with a closure over the handler and the optional recycler. Without a recycler
    /// the message is left alone once the handler returns, so a handler that keeps a reference to
    /// its message needs a row of this kind and not a Pooled one.
    /// </summary>
    static (EProtocol, BaseDelegate<int, byte[]>) Route<T>(EProtocol id, Action<T> handle, Action<T>? recycle = null)
        where T : Message, new()
    {
        return (id, Receive);

        void Receive(int protoID, byte[] body)
        {
            // The row alone decides the type and protoID is not checked, so a row with the wrong T
            // would decode the body as the wrong message. Names are no guide here: PickUpItemRsp
            // carries a PickUpRsp.
            var message = ProtobufTool.PDeserialize<T>(body);
            handle(message);
            // Must come last, because the handler is still reading the message until it returns.
            recycle?.Invoke(message);
        }
    }

    /// <summary>For a notice that carries a uid. An unknown uid is ignored.</summary>
    static (Notice, BaseDelegate<int, object?>) ForActor(Notice id, Action<Actor> handle)
    {
        return (id, Receive);

        void Receive(int notice, object? content)
        {
            // The pattern matches only a boxed uint. A uid posted as an int, such as 7 instead of
            // 7u, is dropped without a log entry, as is null. The actor is looked up when the
            // notice arrives, so the closure holds no actor between notices.
            if (content is uint uid && ActorManager.Instance.GetActorByUID(uid) is { } actor) handle(actor);
        }
    }

    /// <summary>
    /// For notices whose content is wanted as text and not as the uid of an actor.
    /// </summary>
    static (Notice, BaseDelegate<int, object?>) ForText(Notice id, Action<string> handle)
    {
        return (id, Receive);

        void Receive(int notice, object? content)
        {
            // A string passes through unchanged. Other values are formatted independently of the
            // device's culture, so 1.5 gives "1.5" even where a comma is the decimal sign. Null
            // content never reaches the handler.
            if (content != null) handle(FormattableString.Invariant($"{content}"));
        }
    }

    /// <summary>
    /// Holds the caption outside the listener, because expText is static and is fetched through
    /// Shared.
    /// </summary>
    sealed class Captions
    {
        /// <summary>
        /// Null means that the text has to be looked up on the next read.
        /// </summary>
        public string? Exp;
    }
}
