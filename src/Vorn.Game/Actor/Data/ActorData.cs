using CusProtobuf;
using Vorn.Engine;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// The values of one actor, from the server and the tables. The class holds the fields of all kinds; a subclass for each kind
/// reads its table rows. Many setters post a bus message, whose handlers run inside the setter.
/// </summary>
[ForScripts]
public class ActorData
{
    /// <summary>"Not received". A full property set resets some ids to this, so that every value counts as a change.</summary>
    internal const int initNum = -10;

    /// <summary>The speed of a companion that has no model row, in hundredths.</summary>
    private protected const float DefaultSpeed = 1000;

    /// <summary>A belongings row has dressed this actor.</summary>
    public bool gotWeapons;

    /// <summary>The entity description that the model is built from.</summary>
    public uint EntityID;

    /// <summary>The actor's own model row, restored when a morph ends.</summary>
    public ModelInfoECont? baseModelInfoECont;

    public string? NickName;
    public int Level;

    /// <summary>0 for none. For a statue, its position in the worship list.</summary>
    public int campID;

    public int invadeID;

    // The look: item ids and their model names. Both hands follow the main-hand item; offHandID belongs to the scripts.
    public int headID, bodyID, mainHandID, offHandID, footPrintID, petItemID, petItemID2;
    public string? headName, bodyName, mainHandName, offHandName;

    /// <summary>The role's database id, as opposed to the actor's uid in the scene.</summary>
    public long PlayerID;

    public long guildID, teamID, shieldMax, shield, guardMax, guard;
    public int PKMode, titleID, honorID, vipLevel, guildJob, dropOwner, hangup, marryState, serverId, headPortrait, m_sex;
    public string? titleName, honorText, guildName, partnerName, serverName;
    public bool meditationState;

    /// <summary>-1 until the first PK value arrives.</summary>
    public int pkValue = -1, showRedname = -1;

    // Snares and gather points.
    public int snareID, nodeId, collectID, totemId, collectBossId;

    /// <summary>A request to pick up this dropped item has been sent.</summary>
    public bool isPick;

    internal long shieldTimes = -1;

    /// <summary>The server has set the weapon's glow, so a model row no longer replaces it.</summary>
    internal bool hasServerGlow;

    /// <summary>The format of the partner title, looked up once.</summary>
    internal string? weddingNick;

    /// <summary>The content of the record's bus messages, boxed once.</summary>
    object? boxedUid;

    int typeID, flowingLightId, fantasyId, currentDizzy, currentMountID, currentWingID, currentFollowerID;
    int currentPetID, currentPetID2, currentEscortID, currentBabyId = -1, currentChModel = -1;

    public ActorData() { }

    /// <summary>Builds a complete record. It calls the subclass's overrides before that class's constructor body.</summary>
    private protected ActorData(uint uid, PActorPropSet? actorSet)
    {
        GUID = uid;
        SetActorProp(actorSet);
        ReadTables();
    }

    public uint GUID
    {
        get;
        set
        {
            field = value;
            boxedUid = null;
        }
    }

    public virtual EActorType ActorType => 0;

    /// <summary>This is the local player's record.</summary>
    public bool IsPlayer => ActorManager.Instance.Player?.GUID == GUID;

    /// <summary>The kind's table row: a career, a monster, an NPC and so on. A change discards the head and body.</summary>
    public int TypeID
    {
        get => Math.Max(typeID, 0);
        set
        {
            var replaced = typeID >= 1 && typeID != value;
            typeID = value;
            if (!replaced) return;
            headID = 0;
            headName = null;
            bodyID = 0;
            bodyName = null;
            Post(ENotificationInfo.TypeIDChange);
        }
    }

    public int sex { get => m_sex; set => Change(ref m_sex, value, ENotificationInfo.TypeIDChange); }

    /// <summary>Free text from the server for the scripts.</summary>
    public string? CusJsonString { get; set; }

    // Model metrics, in metres or as factors.
    public float Radius { get; set; }
    public float Height { get; set; }
    public float DieFlyDis { get; set; }
    public float HitShakeDis { get; set; }
    public float Scale { get; set; }
    public float Size { get; set; }

    public ulong HP
    {
        get;
        set
        {
            field = value;
            lastHitTime = App.Current.Clock.RealTime;
        }
    }

    public ulong MaxHP { get; set; }
    public ulong MP { get; set; }
    public ulong MaxMP { get; set; }

    /// <summary>Real time in seconds at which <see cref="HP"/> was last set.</summary>
    public float lastHitTime { get; set; }

    public bool GetIsHitState => MaxHP != HP;

    public bool IsDizzy
    {
        get => currentDizzy == 1;
        set => Change(ref currentDizzy, value ? 1 : -1, ENotificationInfo.DizzyChange);
    }

    public float MoveSpeed { get; set; }

    /// <summary>The speed at which the model's run animation plays at its natural rate.</summary>
    public float BaseMoveSpeed { get; set; }

    /// <summary>The speed of automatic travel.</summary>
    public float RushSpeed { get; set; }

    public float MoveSpeedScale => BaseMoveSpeed == 0 ? 1 : MoveSpeed / BaseMoveSpeed;

    public float BaseAttackSpeed => 10000;

    /// <summary>The local player's value is clamped to the configured range.</summary>
    public float AttackSpeed { get; set => field = Config.GmEnable == 0 && IsPlayer ? ClampAttackSpeed(value) : value; }

    public float AttackSpeedScale => MathF.Pow(Math.Max(AttackSpeed, 0) / BaseAttackSpeed, Config.AttackSpeedPowNum);

    /// <summary>The morph: 0 for none, -1 until the first value arrives. A change also switches the model metrics.</summary>
    public int ChModel
    {
        get => currentChModel;
        set
        {
            if (value == currentChModel) return;
            var neverMorphed = currentChModel == -1 && value == 0;
            currentChModel = value;
            if (neverMorphed)
            {
                NotificationManager.Instance.PostMessage(ENotificationInfo.MorphChangeModel, value);
                return;
            }
            ChangeMorphModelInfo();
            Post(ENotificationInfo.MorphStateChange);
        }
    }

    // Companions.
    public int MountID { get => currentMountID; set => Change(ref currentMountID, value, ENotificationInfo.MountStateChange); }
    public int wingID { get => currentWingID; set => Change(ref currentWingID, value, ENotificationInfo.WingStateChange); }
    public int PetEntityID { get => currentPetID; set => Change(ref currentPetID, value, ENotificationInfo.PetStateChange); }
    public int PetEntityID2 { get => currentPetID2; set => Change(ref currentPetID2, value, ENotificationInfo.PetStateChange2); }
    public int EscortID { get => currentEscortID; set => Change(ref currentEscortID, value, ENotificationInfo.EscortUpdate); }
    public int BabyId { get => currentBabyId; set => Change(ref currentBabyId, value, ENotificationInfo.BabyUpdate); }

    public int FollowerID
    {
        get => currentFollowerID;
        set => Change(ref currentFollowerID, value, ENotificationInfo.FollowerStateChange);
    }

    /// <summary>The baby to display. The local player chooses its own.</summary>
    public int ShowBabyId => IsPlayer ? UserDataManager.Instance.BabyId : BabyId;

    // Decorations.
    public int FantasyId { get => fantasyId; set => Change(ref fantasyId, value, ENotificationInfo.FantasyChange); }
    public int DressFlowLightId { get; set => Change(ref field, value, ENotificationInfo.DressFlowLightChange); }
    public int MedalHonorId { get; set => Change(ref field, value, ENotificationInfo.MedalHonorChange); }
    public int FollowerHaloId { get; set => Change(ref field, value, ENotificationInfo.HaloChange); }
    public int BaByHaloId { get; set => Change(ref field, value, ENotificationInfo.HaloChange); } // sic

    public int FowingLightId // sic
    {
        get => flowingLightId;
        set => Change(ref flowingLightId, value, ENotificationInfo.FowingLightChange);
    }

    public float AssistMonsterId { get; set; }

    public long AssistPlayerId
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            NotificationManager.Instance.PostMessage(ENotificationInfo.UpdateIfShowAssist, value);
        }
    }

    public int intrusionState { get; set => Store(out field, value, ENotificationInfo.IntrusionStateChange); }
    public int totemOccpuant { get; set => Store(out field, value, ENotificationInfo.TotemOccpuantStateChange); } // sic
    public int GodDragon { get; set; }

    // Monsters.
    public int MonsterID { get; set; }
    public int BossId { get; set; }
    public int CreateTime { get; set; }
    public int GuildBossLvl { get; set; }
    public int FruitIndex { get; set; }

    // Gather points.
    public int totemOccupantNum { get; set => Store(out field, value, ENotificationInfo.CollectTotemNumUpdate); }
    public List<long>? collectOwners { get; set; }

    public string? collectguildName
    {
        get;
        set
        {
            field = value;
            NotificationManager.Instance.PostMessage(ENotificationInfo.CollectGuildNameUpdate, value);
        }
    }

    // Dropped items.
    public int ItemID { get; set; }
    public int ItemNum { get; set; }
    public uint DroperUid { get; set; } // sic

    /// <summary>1 for an item that was dropped just now.</summary>
    public int ItemState { get; set; }

    /// <summary>Database ids of the roles that may pick the item up; empty if anyone may.</summary>
    public List<long>? OwnerUidList { get; set; }

    // Stored for the scripts.
    public int Morph { get; set; }
    public int StonePoint { get; set; }

    public uint GetActorGUID() => GUID;

    /// <summary>Reads the entity id, name and speeds from the kind's tables.</summary>
    public virtual void SetBaseInfo() { }

    /// <summary>Reads the model metrics from the kind's model row.</summary>
    public virtual void SetModelInfo() { }

    public void SetModelInfo(ModelInfoECont? row)
    {
        if (row is null)
        {
            if (Scale == 0) Scale = 1;
            return;
        }
        Radius = row.width;
        Height = row.height;
        Scale = row.scale;
        Size = row.size;
        BaseMoveSpeed = row.speed / 100;
        DieFlyDis = row.flyrate / 10f;
        HitShakeDis = row.shakerate / 100f;
        if (!hasServerGlow) flowingLightId = (int)row.fowingLight;
    }

    /// <summary>Applies a full description: companions, fantasy and stun post their messages even if unchanged.</summary>
    public void SetActorProp(PActorPropSet? actorSet)
    {
        currentFollowerID = currentMountID = currentWingID = currentBabyId = currentPetID = currentPetID2 = initNum;
        currentDizzy = fantasyId = initNum;
        // Scripts read 0 for an actor without an escort, so the id is reset only if the set replaces it.
        if (actorSet?.fighterProp is { escortIdSpecified: true }) currentEscortID = initNum;
        SetActorPropValue(actorSet);
    }

    /// <summary>Applies a change: only what is present in the set.</summary>
    public void SetActorPropValue(PActorPropSet? actorSet)
    {
        if (actorSet is null) return;
        if (actorSet.customSpecified) CusJsonString = actorSet.custom;
        SetFighterProp(actorSet.fighterProp);
        SetItemProp(actorSet.itemProp);
        PropSections.Apply(this, actorSet.monsterProp);
        SetPlayerProp(actorSet.playerProp);
        SetSnareProp(actorSet.snareProp);
        SetCollectProp(actorSet.collectProp);
        SetCommonProp(actorSet.commonProp);
    }

    public void SetFighterProp(PFighterProp? prop) => PropSections.Apply(this, prop);

    public void SetItemProp(PItemProp? prop) => PropSections.Apply(this, prop);

    public void SetPlayerProp(PPlayerProp? prop) => PlayerSection.Apply(this, prop);

    public void SetSnareProp(PSnareProp? prop) => PropSections.Apply(this, prop);

    public void SetCollectProp(PCollectProp? prop) => PropSections.Apply(this, prop);

    public void SetCommonProp(PCommonProp? prop)
    {
        if (prop is { fruitIndexSpecified: true }) FruitIndex = prop.fruitIndex;
    }

    /// <summary>Applies a whole look: an absent member takes that item off.</summary>
    /// <param name="bForce">Treats head, body, weapon and footprint as changed.</param>
    public void SetAvatar(PAvatar? avatar, bool bForce) => ActorLook.Apply(this, avatar, bForce);

    /// <summary>Dresses the actor from a row of the belongings table.</summary>
    public void SetPropOnActor(uint belongID) => ActorLook.Dress(this, belongID);

    /// <summary>Returns the look of a belongings row without applying it. A costume has no mount.</summary>
    public ConfigAvatar GetAvatarByBelongID(uint belongID, bool bCrossDress) => ActorLook.Describe(this, belongID, bCrossDress);

    /// <summary>Sets <see cref="NickName"/> in the current language, for the kinds whose name comes from a table.</summary>
    internal virtual void ReadName() { }

    /// <summary>Posts a message with this actor's uid.</summary>
    internal void Post(ENotificationInfo message) => NotificationManager.Instance.PostMessage(message, boxedUid ??= GUID);

    /// <summary>Stores the value and posts the message, changed or not.</summary>
    internal void Store<T>(out T stored, T value, ENotificationInfo message)
    {
        stored = value;
        Post(message);
    }

    private protected void ReadTables()
    {
        SetBaseInfo();
        SetModelInfo();
    }

    /// <summary>Sets the actor's own model row. An actor that arrives morphed keeps the metrics of its morph.</summary>
    private protected void UseModel(ModelInfoECont? row)
    {
        baseModelInfoECont = row;
        ChangeMorphModelInfo();
    }

    /// <param name="speed">Of the default row, in hundredths.</param>
    /// <param name="height">Of the default row.</param>
    private protected void UseModelOrDefault(ModelInfoECont? row, float speed = 0, float height = 2)
    {
        if (row != null) FowingLightId = (int)row.fowingLight;
        UseModel(row ?? new ModelInfoECont { width = 1, speed = speed, height = height, scale = 1, size = 1 });
    }

    /// <inheritdoc cref="UseModelOrDefault"/>
    private protected void UseEntityModel(uint entity, float speed = 0, float height = 2) =>
        UseModelOrDefault(EntityTable.GetModelInfoByID(entity), speed, height);

    static float ClampAttackSpeed(float speed)
    {
        var (min, max) = (Config.AttackSpeedRange[0], Config.AttackSpeedRange[1]);
        if (speed >= min && speed <= max) return speed;
        var clamped = speed > max ? max : min;
        CustomDebug.LogErrorFormat("攻速赋值异常,value = {0}, max = {1}, min = {2}, attackSpeed = {3}, CurrentDupID = {4}",
            speed, max, min, clamped, LevelManager.Instance.CurrentDupID);
        return clamped;
    }

    void Change(ref int stored, int value, ENotificationInfo message)
    {
        if (value != stored) Store(out stored, value, message);
    }

    void ChangeMorphModelInfo()
    {
        var morph = ChModel > 0 ? MorphTable.GetMorphConfigByID(ChModel) : null;
        var row = morph == null ? null : EntityTable.GetModelInfoByID(morph.entityID);
        SetModelInfo(row ?? baseModelInfoECont);
    }
}
