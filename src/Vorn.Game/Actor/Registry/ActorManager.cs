using System.Numerics;
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Script;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// The registry of all actors: it creates, finds, updates and destroys them, and carries them through map changes. Creating an
/// actor only queues its model. Creating a registered uid again returns that actor unchanged. Angles are yaws in degrees.
/// </summary>
public sealed class ActorManager
{
    readonly ActorCollection actorCollection = new();
    readonly LoadingCheck loadingCheck = new();
    readonly ViewList viewList = new();
    readonly ActorCreatePolicy actorCreatePolicy;
    readonly ModelQueue models;
    readonly ActorFactory factory;
    readonly CompanionSpawner spawner;
    readonly ActorLifetime lifetime;
    readonly ActorUpdater updater;
    readonly ShownPlayerLimit shownPlayers;
    bool isDupRunning;

    [ForScripts]
    public ActorManager()
    {
        actorCreatePolicy = new ActorCreatePolicy(actorCollection, viewList);
        models = new ModelQueue(actorCollection, actorCreatePolicy, viewList);
        lifetime = new ActorLifetime(actorCollection, models, viewList);
        factory = new ActorFactory(actorCollection, models, lifetime);
        spawner = new CompanionSpawner(this);
        updater = new ActorUpdater(actorCollection);
        shownPlayers = new ShownPlayerLimit(actorCollection, actorCreatePolicy, viewList);
    }

    [ForScripts] public static ActorManager Instance => Shared.Of<ActorManager>();

    /// <summary>Other actors' moves start and stop where the actor is, if that is close to the server's position.</summary>
    public static ref bool enableSmoothMovement => ref Shared.Of<Smoothing>().Enabled;

    public static ref float smoothMoveThreshold => ref Shared.Of<Smoothing>().MoveThreshold;

    public static ref float smoothStopThreshold => ref Shared.Of<Smoothing>().StopThreshold;

    [ForScripts] public Actor? Player => actorCollection.Player;

    public Actor? LastStoryActor => ActorUIDCreator.LastStoryActorID is { } uid ? actorCollection[uid] : null;

    public bool IsFirstRecharge { get; set; }

    public short PlayerSvipLvl { get; set; }

    public List<PFreeVipHonor>? FreeVipHonorList { get; set; }

    public void Destory() => Shared.Forget<ActorManager>(); // sic

    /// <summary>Forgets what belongs to the role that leaves. Until the next role enters, no actor is the local player.</summary>
    internal void ResetRole()
    {
        IsFirstRecharge = false;
        PlayerSvipLvl = 0;
        FreeVipHonorList = null;
        UserDataManager.Instance.playeruid = 0;
    }

    // The frame.

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        if (!isDupRunning) return;
        var now = App.Current.Clock.Time;
        lifetime.ExpireCountDowns(now);
        actorCreatePolicy.StartUpdate();
        models.Update(now);
        updater.Update();
    }

    [ForScripts, MethodImpl(CodePatch.Replaceable)]
    public void LateUpdate()
    {
        updater.LateUpdate();
        shownPlayers.Update(App.Current.Clock.Time);
    }

    public void DestroyCountDownActorWhenTimeUp() => lifetime.ExpireCountDowns(App.Current.Clock.Time);

    // Actors that the server announces.

    [ForScripts]
    public Actor CreatePlayer(uint uid, PActorPropSet? propSet, Vector3 pos, float angle)
    {
        var player = factory.CreateLocalPlayer(uid, propSet, pos, angle, IsFirstRecharge);
        NotificationManager.Instance.PostCommand(NoticeCommand.CreatePlayerCompleted);
        return player;
    }

    public Actor CreateLoginPlayer(uint uid, PPlayerProp? playerProp, Vector3 pos, float angle, int flowLightId) =>
        factory.CreateLoginActor(uid, playerProp, pos, angle, flowLightId);

    /// <summary>Creates another player.</summary>
    [ForScripts]
    public Actor CreatePlayerHero(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.CreateOtherPlayer(uid, propSet, pos, angle);

    [ForScripts]
    public Actor CreateSummon(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.CreateOtherPlayer(uid, propSet, pos, angle);

    [ForScripts]
    public Actor CreateHero(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new OnLineHeroData(uid, propSet));

    [ForScripts]
    public Actor CreateMonster(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new OnLineMonsterData(uid, propSet));

    public Actor CreateCollectionOL(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new CollectionData(uid, propSet));

    public Actor CreateSnare(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new OnLineSnareData(uid, propSet));

    [ForScripts]
    public Actor CreateItem(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.CreateItem(uid, propSet, pos, angle);

    // Actors that the client places.

    public Actor CreateStone(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new StoneData(uid, propSet));

    [ForScripts]
    public Actor CreateNPCFL(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new NPCData(uid, propSet));

    public Actor CreateSceneAI(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new SceneAIData(uid, propSet));

    public Actor CreateStroyActor(uint uid, PActorPropSet? propSet, Vector3 pos, float angle) => // sic
        factory.Create(uid, pos, angle, () => new StoryActorData(uid, propSet));

    public Actor CreateStroyActor(int mountEntityID) =>
        CreateStroyActor(ActorUIDCreator.GetStoryActorID(), ActorInfoCreator.GetStoryActorPropSet(mountEntityID), default, 0);

    /// <param name="lastTime">The end time, in seconds since 1970 on the server's clock.</param>
    public Actor CreateCountDownActor(uint uid, PActorPropSet? propSet, Vector3 pos, float angle, string? title, int lastTime) =>
        factory.Create(uid, pos, angle,
            () => new CountDownActorData(uid, propSet) { toDestroyTime = lastTime, NickName = title });

    public Actor CreateCountDownActor(int entityID, Vector3 pos, float angle, string? title, int lastTime) =>
        CreateCountDownActor(ActorUIDCreator.GetCountDownActorID(),
            ActorInfoCreator.GetCountDownActorPropSet(entityID), pos, angle, title, lastTime);

    /// <summary>Returns null if the dungeon has no such point.</summary>
    public Actor? CreateCountDownActor(int entityID, int virtualPointID, string? title, int lastTime)
    {
        var pos = DupDataManager.Instance.GetPosByID(virtualPointID);
        return pos.Near(Vector3.Zero) ? null : CreateCountDownActor(entityID, pos, 0, title, lastTime);
    }

    // Companions. The short forms return null if the owner is missing.

    [ForScripts]
    public Actor CreateFollower(uint uid, uint belongToID, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new FollowerData(uid, propSet) { BelongID = belongToID });

    public Actor CreateEscort(uint uid, uint belongToID, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new EscortData(uid, propSet) { BelongID = belongToID });

    public Actor CreateBaby(uint uid, uint belongToID, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new BabyData(uid, propSet) { BelongID = belongToID });

    public Actor CreateDragon(uint uid, uint belongToID, uint entityId, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new DragonData(uid, entityId) { BelongID = belongToID });

    public Actor CreatePet(uint uid, uint belongToID, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new PetData(uid, propSet) { BelongID = belongToID });

    /// <summary>Creates a pet behind its owner, unless the owner is hidden.</summary>
    [ForScripts]
    public Actor? CreatePet(uint belongActorID, int petEntityID) => spawner.Pet(GetActorByUID(belongActorID), petEntityID);

    public Actor CreatePet2(uint uid, uint belongToID, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new Pet2Data(uid, propSet) { BelongID = belongToID });

    /// <summary>Creates a second pet in front of its owner, unless the owner is hidden.</summary>
    public Actor? CreatePet2(uint belongActorID, int petEntityID) => spawner.Pet2(GetActorByUID(belongActorID), petEntityID);

    public Actor CreateMount(uint uid, uint belongToID, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new MountData(uid, propSet) { BelongID = belongToID });

    public Actor CreateMount(uint uid, SceneObject? belongGO, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos with { Y = 0 }, angle, () => new MountData(uid, propSet) { BelongGo = belongGO });

    public Actor? CreateMount(uint belongActorID, int mountEntityID) =>
        spawner.Mount(GetActorByUID(belongActorID), mountEntityID);

    public Actor? CreateMount(SceneObject? belongGO, int riderEntityID) => spawner.Mount(belongGO, riderEntityID);

    /// <summary>Creates a mount without an owner, for a preview. Only the signed first parameter selects this overload.</summary>
    public Actor? CreateMount(int riderID, int riderEntityID)
    {
        if (riderID < 1) return null;
        var uid = ActorUIDCreator.GetMountID();
        var propSet = ActorInfoCreator.GetRiderPropSet(riderEntityID);
        return factory.Create(uid, default, 0, () => new MountData(uid, propSet) { MountID = riderID }, urgent: true);
    }

    public Actor CreateWing(uint uid, uint belongToID, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new WingData(uid, propSet) { BelongID = belongToID });

    public Actor CreateWing(uint uid, SceneObject? belongGO, PActorPropSet? propSet, Vector3 pos, float angle) =>
        factory.Create(uid, pos, angle, () => new WingData(uid, propSet) { BelongGo = belongGO }, urgent: true);

    public Actor? CreateWing(uint belongActorID, int wingEntityID) => spawner.Wing(GetActorByUID(belongActorID), wingEntityID);

    public Actor? CreateWing(SceneObject? belongGO, int wingEntityID) => spawner.Wing(belongGO, wingEntityID);

    // Models.

    /// <summary>Queues the actor's model. An actor has at most one request.</summary>
    [ForScripts] public void CreateEntity(Actor? actor, bool isInsertAtFirst) => models.Request(actor, isInsertAtFirst);

    /// <summary>Returns the actor's position in the queue, or -1.</summary>
    public int GetEntityCreateRequest(Actor? actor) => models.IndexOf(actor);

    public void RemoveEntityCreateRequest(Actor? actor) => models.Cancel(actor);

    /// <summary>Destroys the model and cancels its request. The actor stays registered.</summary>
    [ForScripts] public void DestroyEntity(Actor? actor, bool saveHud, bool saveAi) => models.Destroy(actor, saveHud, saveAi);

    /// <summary>Queues a new model after a morph.</summary>
    public Actor DealTransform(Actor actor)
    {
        CreateEntity(actor, actor.IsUnderPlayControl);
        return actor;
    }

    /// <summary>Queues a new model after a change of costume.</summary>
    public Actor DealCrossDress(Actor actor) => DealTransform(actor);

    public bool IsTransfromTask(Actor? actor) => actor?.transTask?.state // sic
        is TransformTask.ETransTaskState.TryTrans or TransformTask.ETransTaskState.TryTransBack;

    public bool IsTransCrossDress(Actor? actor) => actor?.trankCrossDess?.state
        is TransformTask.ETransTaskState.TryCrossDress or TransformTask.ETransTaskState.TryCrossDressBack;

    public void ChangeActorShowStateByActorID(uint actorID, bool show)
    {
        if (actorCollection[actorID] is { } actor) ActorPresentation.SetDisplayed(actor, show);
    }

    // Display settings. They affect the policy's next decisions; nothing is built or dropped at once.

    public void SetDisplayEnemies(bool showMonster) => actorCreatePolicy.ShouldShowMonster = showMonster;

    public void SetDisplayOtherPlayer(bool showPlayer) => actorCreatePolicy.ShouldShowOtherPlayer = showPlayer;

    public void SetDisplayWildPlayer(bool showWildPlayer) => actorCreatePolicy.ShouldShowWildPlayer = showWildPlayer;

    public void SetDisplayOthersFollower(bool isShow)
    {
        actorCreatePolicy.ShouldShowOthersFollower = isShow;
        SetDisplayOtherBaby(isShow);
    }

    public void SetDisplayOtherBaby(bool isShow) => actorCreatePolicy.ShouldShowOtherBaby = isShow;

    public void SetDisplayMyBaby(int value) => actorCreatePolicy.ShouldShowMyBaby = value > 0;

    public void UpdateActorMaxShowCount(int[]?[]? arrInt) => actorCreatePolicy.UpdateActorMaxShowCount(arrInt);

    public void UpdateActorModelMaxShowCount(int count) => actorCreatePolicy.UpdateActorModelMaxShowCount(count);

    // Lookups. The lists of actors are live: copy one before destroying its actors.

    [ForScripts] public Actor? GetActorByUID(uint uid) => actorCollection[uid];

    [ForScripts] public List<Actor> GetAllActor() => actorCollection.All;

    [ForScripts] public List<Actor> GetActorsByType(EActorType type) => actorCollection.GetActorsOfType(type);

    [ForScripts]
    public List<ActorData> GetActorsDataByType(EActorType type) =>
        GetActorsByType(type).ConvertAll(static actor => actor.ActData);

    /// <summary>Returns the uid of a role's actor, or 0.</summary>
    public uint GetActorIDByDBID(long dbID) => actorCollection.All.Find(actor => actor.ActData.PlayerID == dbID)?.GUID ?? 0;

    [ForScripts] public Actor? GetNPCByNPCType(int typeID) => actorCollection.FindByTypeId(EActorType.Npc, typeID);

    public Actor? GetSceneAIByType(int typeID) => actorCollection.FindByTypeId(EActorType.SceneAI, typeID);

    public Actor? GetWingByBelonger(uint belongID) => actorCollection.FindCompanion(EActorType.Wing, belongID);

    public Actor? GetMountByBelonger(uint belongID) => actorCollection.FindCompanion(EActorType.Mount, belongID);

    public bool IsWingBelongGO(Actor? actor) => ActorLifetime.IsWingOfSceneObject(actor);

    // Destruction.

    [ForScripts] public void DestroyActor(Actor? actor) => lifetime.Destroy(actor);

    [ForScripts] public void DestroyActor(uint id) => lifetime.Destroy(actorCollection[id]);

    public void DestroyAllActorsOfType(EActorType type) => lifetime.DestroyAllOfType(type);

    /// <param name="isClearPickItem">Ignored: the list of items to pick up is always cleared with its actors.</param>
    public void DoDestroyAllActors(bool isClearPickItem) => lifetime.DestroyAll();

    /// <summary>Always returns false.</summary>
    /// <param name="shouldReuseActor">Ignored.</param>
    public bool ClearAllActors(bool shouldReuseActor)
    {
        DoDestroyAllActors(shouldReuseActor);
        models.Clear();
        HUDManager.Instance.DestoryHUDName();
        return false;
    }

    // Map changes.

    [ForScripts] public void OnEnter() => isDupRunning = true;

    /// <summary>The same map is entered again. Actors stay, marked unused, until the server has announced its own.</summary>
    public void OnReenter()
    {
        lifetime.BeginReuse();
        isDupRunning = true;
    }

    [ForScripts]
    public void OnExit(string? reason)
    {
        isDupRunning = false;
        ClearAllActors(true);
    }

    public void HandleNetworkReconnection()
    {
        ClearAllActors(true);
        viewList.MarkStale();
    }

    public void MarkAllActorAsUnused() => actorCollection.MarkAllAsUnused();

    /// <summary>Keeps the actor, with its wings and mount.</summary>
    public void RemoveUnusedMark(Actor? actor) => lifetime.Keep(actor);

    /// <summary>Call it after each list of actors from the server.</summary>
    public void DestroyUnusedActors() => lifetime.EndReuse();

    /// <summary>Makes the uid the local player's, and returns that player.</summary>
    public Actor? CheckPlayerUIDChange(uint newUID) => lifetime.ChangePlayerUid(newUID);

    public void StartLoadingCheck() => loadingCheck.Start();

    public bool AppendToLoadingCheckList(Actor? actor) => loadingCheck.Append(actor);

    public void FinishLoadingCheckAppending() => loadingCheck.FinishAppending();

    public void StopLoadingCheck() => loadingCheck.Stop();

    /// <summary>Returns the fraction of the awaited models that are ready.</summary>
    public float CheckLoading() => loadingCheck.Progress;

    // The view list.

    public void AddOnLinePlayerList(uint guid) => viewList.Add(guid);

    public void AddOnHideLinePlayerList(uint guid, bool isHide) => viewList.SetHidden(guid, isHide);

    public void RemoveOnLinePlayerList(uint guid) => viewList.Remove(guid);

    public int GetOnlinePlayerListCount() => viewList.Count;

    public int GetOnLinePlayCount() => viewList.Count;

    public void SendOnLinePlayerListToServer() => viewList.Report();

    /// <summary>Also takes off the local player's costume.</summary>
    public void ClearOnLinePlayerList()
    {
        viewList.Clear();
        Player?.TakeOffCostume();
    }

    // The local player.

    public void SetIsNearBoss(bool isNear) => Player?.IsNearBoss = isNear;

    public void SendGetFreeVipHonorToServer() =>
        NetworkManager.Instance.Send(EProtocol.AddHonorRecordReq, new AddHonorRecordReq { honorId = Config.specialTitleId });

    /// <summary>Reports a press in the interface, but only while the player is in the world.</summary>
    public void SendReportOneActionMonitorReq(string sceneId, string viewName, string comName, int operate)
    {
        if (Player is null) return;
        var report = new ReportOneActionMonitorReq { sceneId = sceneId, viewId = viewName, control = comName, operate = operate };
        NetworkManager.Instance.Send(EProtocol.ReportOneActionMonitorReq, report);
    }

    /// <summary>Reads the names of NPCs, monsters and dropped items again.</summary>
    internal void ChangeLanguage() => actorCollection.All.ForEach(static actor => actor.ActData.ReadName());

    sealed class Smoothing
    {
        public bool Enabled = true;
        public float MoveThreshold = 8, StopThreshold = 0.5f;
    }
}
