using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// One thing in the world: a player, monster, NPC, dropped item, companion and so on. <see cref="ActData"/> gives its kind.
/// An actor has a position and takes motion commands even while it has no model. The <see cref="ActorManager"/> creates, updates
/// and destroys all actors.
/// </summary>
public sealed class Actor
{
    /// <summary>Seconds between full updates of an actor that has no model.</summary>
    const float NoModelUpdateInterval = 0.5f;

    /// <summary>Seconds without moving or casting after which the local player counts as idle.</summary>
    const float LongIdleTime = 30;

    /// <summary>This actor is the local player.</summary>
    [ForScripts] public bool IsUnderPlayControl;

    [ForScripts] public bool IsInMarryStory;

    /// <summary>Set when the local player moves or casts; only scripts read it.</summary>
    [ForScripts] public bool NeedPostIdleLongTimeCommand;

    /// <summary>Game time in seconds; kept for the local player only.</summary>
    [ForScripts] public float LastMoveTime, LastCastSkillTime;

    /// <summary>Stored for the scripts.</summary>
    [ForScripts] public float lastMove2Find;

    /// <summary>Each companion is a registered actor itself.</summary>
    [ForScripts] public Actor? follower, escort, pet, pet2, baby, dragon;

    readonly Clock clock = App.Current.Clock;
    ActorAttachments? attachments;
    ActorCompanions? companions;
    Vector3 pos;
    Quaternion rotation = Quaternion.Identity;
    float lastUpdateTime;

    [ForScripts]
    public Actor(uint uid)
    {
        GUID = uid;
        SimDealer = new ActorSimDealer(this);
        ActKeyFrameQueue = new ActorKeyFrameQueue(this);
    }

    [ForScripts] public uint GUID { get; set; }

    /// <summary>Never null once the actor is registered.</summary>
    [ForScripts] public ActorData ActData { get; set; } = null!;

    [ForScripts] public int TypeID => ActData.TypeID;
    [ForScripts] public uint EntityID => ActData.EntityID;
    [ForScripts] public int WingID => ActData.wingID;
    [ForScripts] public float Speed => ActData.MoveSpeed;
    [ForScripts] public float RushSpeed => ActData.RushSpeed;
    [ForScripts] public string?[] GetAllWeaponsNames => [ActData.mainHandName, ActData.offHandName];

    // The model. The entity creater owns these objects and links them here; all are null while there is no model.
    public ActorEntityCreater? EntityCreater { get; set; } // sic
    [ForScripts] public bool IsEntityCreated { get; set; }
    [ForScripts] public ActorRes? ActRes { get; set; }

    /// <summary>The model's root object.</summary>
    [ForScripts] public SceneObject? ActEntity { get; set; }

    /// <summary>The skeleton's object below the root.</summary>
    [ForScripts] public SceneObject? InnerGO { get; set; }

    [ForScripts] public Transform? Trans => ActEntity.Exists() ? ActEntity.Transform : null;
    public SkinnedMeshRenderer? Smr => InnerGO.Exists() ? InnerGO.Get<SkinnedMeshRenderer>() : null;
    [ForScripts] public ActorStateControl? ActStateControl { get; set; }
    [ForScripts] public PropOnActor? propOnAct { get; set; }
    [ForScripts] public AIAgent? aiAgent { get; set; }

    /// <summary>Plays the effects of a model that has no state control.</summary>
    public ActorFXDealer? actorFXDealer { get; set; }

    public ActorKeyFrameQueue ActKeyFrameQueue { get; }
    [ForScripts] public ActorSimDealer? SimDealer { get; set; }

    // Only full actors have these, from OnActorCreate to OnActorDestroy.
    [ForScripts] public RCNavmeshAgent? NavAgent { get; set; }
    public BuffOnActor? buffOnActor => attachments?.Buffs;
    public FootprintOnActor? footprintOnActor => attachments?.Footprints;
    public FantasyOnActor? fantasyOnActor => attachments?.Fantasy;
    public MedalHonorOnActor? medalHonorOnActor => attachments?.MedalHonor;
    public HaloOnActor? haloOnActor => attachments?.Halo;
    public SceneOnActor? sceneOnActor => attachments?.SceneEffects;

    /// <summary>The morph; null until the first.</summary>
    public TransformTask? transTask { get; set; }

    /// <summary>The costume; null until the first.</summary>
    public TransformTask? trankCrossDess { get; set; } // sic

    [ForScripts] public int CrossDressId { get; set; }

    public Bubble Bubble => field ??= new Bubble();

    /// <summary>No model is built while this is false.</summary>
    [ForScripts] public bool HasServerCreateActorData { get; set; }

    /// <summary>Lets code that still holds a reference see that the actor is gone.</summary>
    [ForScripts] public bool IsDestroy { get; private set; }

    /// <summary>The scene is being re-entered, and the server has not announced this actor again yet.</summary>
    [ForScripts] public bool IsUnused { get; set; }

    /// <summary>The creation policy builds no model while this is false.</summary>
    [ForScripts] public bool NeedDisplay { get; set; } = true;

    /// <summary>The model is hidden because too many players are on screen.</summary>
    [ForScripts] public bool IsHideModel { get; set; }

    /// <summary>Between the server's start-move and stop-move messages.</summary>
    [ForScripts] public bool IsStartMove { get; set; }

    /// <summary>A teleport is pending; no move or skill requests are sent meanwhile.</summary>
    [ForScripts] public bool IsTelePort { get; set; }

    /// <summary>The target's uid; 0 for none.</summary>
    [ForScripts] public uint SkillTarget { get; set; }

    [ForScripts] public bool IsDead { get; set; }
    [ForScripts] public bool IsNearBoss { get; set; }
    [ForScripts] public bool IsOnRider { get; set; }
    [ForScripts] public bool IsFlyRider { get; set; }
    [ForScripts] public bool IsThinking { get; private set; }
    [ForScripts] public bool IsShowHUDName { get; set; }
    [ForScripts] public bool IsFirstRecharge { get; set; }
    [ForScripts] public bool IsBagFull { get; set; }
    [ForScripts] public int[]? BagFullList { get; set; }

    /// <summary>
    /// Setting this also moves the model; it is never read back from the model. Zero means "no position" and is ignored.
    /// </summary>
    [ForScripts]
    public Vector3 Pos
    {
        get => pos;
        set
        {
            if (value.Near(Vector3.Zero)) return;
            Trans?.Position = value;
            pos = value;
        }
    }

    /// <summary>The model's rotation while there is a model.</summary>
    [ForScripts]
    public Quaternion Rotation
    {
        get => Trans?.Rotation ?? rotation;
        set
        {
            Trans?.Rotation = value;
            rotation = value;
        }
    }

    /// <summary>Where the current move ends.</summary>
    [ForScripts] public Vector3 TodoPos { get; set; }

    /// <summary>The direction that the actor turns toward: a unit vector, or zero.</summary>
    [ForScripts] public Vector3 ToFaceDir { get; set => field = value.Normalized(); }

    internal Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>Like <see cref="ToFaceDir"/>, but never zero: an actor that is not turning faces the way it stands.</summary>
    internal Vector3 Facing => ToFaceDir.Near(Vector3.Zero) ? Forward : ToFaceDir;

    /// <summary>The model is a morph or a costume, which covers the actor's own decorations.</summary>
    internal bool IsDisguised => EntityCreater is { IsDisguise: true };

    /// <summary>Where overheads and damage numbers are anchored.</summary>
    internal Vector3 HeadPos => pos + (Vector3.UnitY * ActData.Height);

    ActorCompanions Companions => companions ??= new ActorCompanions(this);

    ActorTransformation Transformation => field ??= new ActorTransformation(this);

    /// <param name="isFull">The actor also gets a path agent, buffs and decorations.</param>
    [ForScripts]
    public void OnActorCreate(bool isFull)
    {
        HasServerCreateActorData = true;
        if (!isFull || IsHideModel) return;
        NavAgent = new RCNavmeshAgent(this);
        (attachments = new ActorAttachments(this)).Init();
    }

    /// <summary>Call it while the actor is still registered: the handlers that remove its companions look it up.</summary>
    [ForScripts]
    public void OnActorDestroy()
    {
        HasServerCreateActorData = false;
        Companions.DestroyAll();
        NavAgent?.OnDestroy();
        attachments?.Destroy();
        NavAgent = null;
        attachments = null;
        SimDealer = null;
        IsDestroy = true;
        IsHideModel = false;
    }

    /// <summary>Clears the fight state of a local player that enters a dungeon again.</summary>
    [ForScripts]
    public void ResetForReuse()
    {
        IsDead = IsNearBoss = IsTelePort = false;
        NeedDisplay = true;
        SkillTarget = 0;
        aiAgent?.ResetSkill();
    }

    [ForScripts]
    public void DoOnRelive()
    {
        IsDead = IsInMarryStory = false;
        NeedDisplay = true;
        SkillTarget = 0;
    }

    [ForScripts]
    public void DestroyAIAgent()
    {
        aiAgent?.OnDestroy();
        aiAgent = null;
    }

    /// <summary>Returns whether the full update ran: at most once a frame, and twice a second without a model.</summary>
    [ForScripts]
    public bool Update()
    {
        var interval = IsUnderPlayControl || IsEntityCreated ? 0 : NoModelUpdateInterval;
        SimDealer?.Update();
        var now = clock.Time;
        if (now - lastUpdateTime <= interval)
        {
            // A move that waited for the interval would start late, and the actor would trail for the rest of its walk.
            if (interval > 0 && IsStartMove) ActKeyFrameQueue.Update();
            return false;
        }
        lastUpdateTime = now;
        if (GUID == ActorManager.Instance.Player?.GUID) WatchIdleTime(now);
        attachments?.Update();
        companions?.Update();
        aiAgent?.OnProcess();
        ActKeyFrameQueue.Update();
        return true;
    }

    [ForScripts]
    public void LateUpdate()
    {
        if (IsHideModel) return;
        aiAgent?.OnLateProcess();
        if (IsEntityCreated) propOnAct?.Update();
        if (ActStateControl.Exists()) ActStateControl.DelayUpdate();
        else EntityCreater?.LateUpdate();
        actorFXDealer?.OnDelayUpdate();
    }

    /// <summary>Generic, so that the command isn't boxed.</summary>
    public void EnqueueCommand<T>(T command) where T : struct, IBaseMotionCommand => ActKeyFrameQueue.EnterKeyFrame(command);

    public void EnqueueCommand(IBaseMotionCommand command) => ActKeyFrameQueue.EnterKeyFrame(command);

    /// <summary>Called by the queue with a command that is due.</summary>
    public void SimulateCmd(IBaseMotionCommand command) => SimDealer?.DealCmd(command);

    /// <summary>Enters or leaves the meditation pose.</summary>
    [ForScripts]
    public void SetThingking(bool state) // sic
    {
        if (state == IsThinking) return;
        ActorPresentation.LeaveSeat(this);
        EnqueueCommand(new StopMotionCommand(0) { idlePos = Pos });
        if (!state) NotificationManager.Instance.PostCommand(NoticeCommand.THINKING_STATE);
        IsThinking = state;
    }

    [ForScripts]
    public void AICastSkill(int groupIndex, int skillIndex)
    {
        if (IsUnderPlayControl && !IsHideModel && aiAgent is PlayerAIAgent agent) agent.AiTriggerSkill(groupIndex, skillIndex);
    }

    [ForScripts] public bool CanBeClickSelected() => IsEntityCreated && !IsDead;

    [ForScripts] public bool CanBeTabSelected() => !IsDead;

    /// <summary>Returns whether this kind of actor follows paths over the navigation mesh.</summary>
    [ForScripts]
    public bool IsTheTypeNeedGeneratePath() => ActData?.ActorType
        is EActorType.OnLinePlayer or EActorType.Follower or EActorType.Escort or EActorType.Baby or EActorType.Npc;

    [ForScripts] public bool CheckBagFull(int bagType) => BagFullList.AsSpan().Contains(bagType);

    /// <summary>Returns whether this player's pet may pick up drops. Despite the name, it changes nothing.</summary>
    [ForScripts]
    public bool CheckAndUpdateAutoPickPet() => ActData is { ActorType: EActorType.OnLinePlayer, IsPlayer: true }
        && BagManager.Instance.HaveExpGuard && !LevelManager.Instance.AutoPickForbit;

    [ForScripts] public bool HasAutoPickPet() => pet?.aiAgent is PetAIAgent { IsAutoPickState: true };

    /// <param name="multi">1 tests the screen itself; 1.5 adds half a screen height on every side.</param>
    [ForScripts] public bool IsInsideScreen(float multi) => IsOnScreen(pos, multi);

    /// <inheritdoc cref="IsInsideScreen"/>
    [ForScripts] public bool IsOverHeadInsideScreen(float multi) => IsOnScreen(HeadPos, multi);

    [ForScripts] public string DumpToString() => typeof(Actor).FullName!;

    // Bus handlers call the methods below when the record changes. Each passes the change to the object that displays it.

    [ForScripts] public void UpdateModelState(bool isHide) => ActorPresentation.SetHidden(this, isHide);

    [ForScripts] public void ChangeEntity() => ActorPresentation.RebuildIfEntityChanged(this);

    [ForScripts] public void ChangePart() => ActorPresentation.ShowParts(this);

    [ForScripts] public void ChangeFootPrintState() => footprintOnActor?.ChangeFootPrintState();

    [ForScripts] public void ChangeWing() => propOnAct?.ChangePorp(EPropInstanceType.Wing, ActData.wingID);

    [ForScripts] public void ChangeRider() => propOnAct?.ChangePorp(EPropInstanceType.MainRide, ActData.MountID);

    [ForScripts] public void AddBuff(List<PBuffInfo> buffInfoList) => buffOnActor?.AddBuff(buffInfoList);

    [ForScripts] public void UpdateBuff(List<PBuffInfo> buffInfoList) => buffOnActor?.UpdateBuff(buffInfoList);

    [ForScripts] public void RemoveBuff(List<int> toRemoveBuff) => buffOnActor?.RemoveBuff(toRemoveBuff);

    [ForScripts] public void PlayBuffFx(int buffID) => buffOnActor?.PlayBuffFx(buffID);

    [ForScripts] public bool IsUnderProtectAtNight() => buffOnActor?.ContainProtectBuff() ?? false;

    [ForScripts]
    public void ChangeDizzyState()
    {
        if (ActData.IsDizzy) buffOnActor?.AddDizzy();
        else buffOnActor?.RemoveDizzy();
    }

    [ForScripts] public void OnChangeFantasyState() => fantasyOnActor?.OnChangeFantasyState();

    [ForScripts] public void OnChangeMedalHonorState() => medalHonorOnActor?.OnChangeMedalHonorState();

    [ForScripts] public void OnChangeHaloState() => ActorPresentation.ShowHalos(this);

    [ForScripts] public void OnChangeSceneFxState(int[]? fxIDs) => sceneOnActor?.OnChangeSceneFxState(fxIDs);

    [ForScripts] public int GetFxCount() => sceneOnActor?.GetFxCount() ?? 0;

    [ForScripts] public void StopFx() => attachments?.StopFx();

    [ForScripts] public void ChangeFollowerState(bool isActive) => Companions.SwitchFollower(isActive);

    [ForScripts] public void ChangeEscortState(bool isActive) => Companions.SwitchEscort(isActive);

    [ForScripts] public void ChangeBabyState(bool isActive) => Companions.SwitchBaby(isActive);

    [ForScripts] public void ChangePetState(bool isActive) => Companions.SwitchPet(isActive);

    [ForScripts] public void ChangePet2State(bool isActive) => Companions.SwitchPet2(isActive);

    [ForScripts] public void ChangeDragonState(int SkillId, bool isActive) => Companions.SwitchDragon(SkillId, isActive);

    [ForScripts] public void ShowDragon() => Companions.ShowDragon();

    /// <summary>Hides a dragon between two skills.</summary>
    [ForScripts]
    public void HideActStateControl()
    {
        if (ActStateControl.Exists()) ActStateControl.Enabled = false;
        ShowBody(false);
    }

    [ForScripts] public void MorphChange() => Transformation.MorphChange();

    [ForScripts] public void StartTrans(uint targetEntityID) => Transformation.StartMorph(targetEntityID);

    [ForScripts] public void TransBack() => Transformation.EndMorph();

    [ForScripts] public void StartCrossDress() => Transformation.StartCostume();

    [ForScripts] public void TransCrossDresBack() => Transformation.EndCostume(); // sic

    [ForScripts]
    public bool IsInTransState() => transTask?.state is TransformTask.ETransTaskState.TryTrans
        or TransformTask.ETransTaskState.Loading or TransformTask.ETransTaskState.TransFinish;

    /// <summary>
    /// Shows or hides the model and its shadow on the ground. Weapons, wings, the mount and effects are objects of their own.
    /// </summary>
    internal void ShowBody(bool visible)
    {
        if (!InnerGO.Exists()) return;
        foreach (var renderer in InnerGO.GetAll<Renderer>()) renderer.Enabled = visible;
    }

    /// <inheritdoc cref="ActorTransformation.Abandon"/>
    internal void AbandonDisguise(uint entityID) => Transformation.Abandon(entityID);

    /// <summary>Ends the costume for good; <see cref="TransCrossDresBack"/> alone lets it return after a morph.</summary>
    internal void TakeOffCostume()
    {
        if (CrossDressId == 0) return;
        CrossDressId = 0;
        TransCrossDresBack();
    }

    /// <summary>Faces a point at once; its height is ignored.</summary>
    [ForScripts]
    internal void TurnTo(Vector3 point)
    {
        var direction = (point - Pos).Horizontal();
        if (!direction.Near(Vector3.Zero)) Rotation = Vorn.Engine.Rotation.Look(direction);
    }

    /// <summary>
    /// Returns the direction of a companion's spot, at an angle in degrees from +x toward +z. The spot hardly turns with the
    /// actor: what is added to the angle is a component of the rotation, between -1 and 1, and not the yaw.
    /// </summary>
    internal Vector3 SideAt(float angle) => FormatChangeTool.AngleToDir(Rotation.Y + angle);

    static bool IsOnScreen(Vector3 point, float multi)
    {
        if (CamManager.Instance.MainCam is not { } camera) return false;
        var screen = App.Current.Screen;
        var pixel = camera.WorldToScreen(point);
        var margin = (multi - 1) * screen.Height;
        // The projection mirrors a point behind the camera into the picture.
        return pixel.Z > 0
            && pixel.X > -margin && pixel.X < screen.Width + margin && pixel.Y > -margin && pixel.Y < screen.Height + margin;
    }

    void WatchIdleTime(float now)
    {
        if (now - LastMoveTime <= LongIdleTime || now - LastCastSkillTime <= LongIdleTime) return;
        NotificationManager.Instance.PostCommand(NoticeCommand.NOTMOVE_FOR_A_LONGTIME);
        LastMoveTime = LastCastSkillTime = now;
    }
}
