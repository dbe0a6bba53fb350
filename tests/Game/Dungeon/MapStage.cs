using System.Numerics;
using System.Text;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine.Headless;
using Vorn.Net;
using Vorn.Protocol;
using Vorn.Resource;

namespace Vorn.Game.Tests;

/// <summary>A connected game with a few maps. Their node data really loads; the test sets the scene's progress.</summary>
sealed class MapStage : IDisposable
{
    public const int Valley = 1001, Mirror = 1002, Cave = 2001, OpenCave = 2002, Arena = 3001, Locked = 4105, Unrunnable = 5001;
    public const uint PlayerUid = 100;

    public static readonly Vector3 Born = new(1, 0, 1);

    readonly MemoryFiles package = TablePackage.With(new DupConfigEContCS_Assemble
    {
        dupConfigEContCSList =
        {
            MapRows.Login,
            MapRows.Of(Valley, EdupTypeECont.Outdoor),
            MapRows.Of(Mirror, EdupTypeECont.Single, static row => row.mirrorDup = Valley),
            MapRows.Of(Cave, EdupTypeECont.Single, static row =>
            {
                row.dupGroup = 2;
                row.dupLvl = 50;
                row.seekRadius = 25;
                row.cantRide = 1;
                row.manualpickup = 1;
                row.quickPick = 1;
            }),
            MapRows.Of(OpenCave, EdupTypeECont.Single, static row => row.dupGroup = 3004),
            MapRows.Of(Arena, EdupTypeECont.Robot),
            MapRows.Of(Locked, EdupTypeECont.Outdoor, static row => row.dupLvl = 10),
            MapRows.Of(Unrunnable, EdupTypeECont.SinglePvp),
        },
    });

    /// <param name="tables">Further tables, or replacements.</param>
    public MapStage(params Message[] tables)
    {
        package.Put(new PatrolECont_Assemble { patrolEContList = { new() { id = 1, mapId = Cave, virtualPointId = 1 } } });
        foreach (var table in tables) package.Put(table);
        Game = new ConnectedGame(package: package);
        foreach (var map in (int[])[1000, Valley, Mirror, Cave, OpenCave, Arena, Locked]) SetNodes(map, "");
        GameAssets.AddTo(Game.Stage.App.Bundles.Types);
        LoadFactoryManager.Instance.Use(LoadFactoryType.Scene, () => new ScriptedLoad(this, null));
        LoadFactoryManager.Instance.Use(LoadFactoryType.Player, () => new ScriptedLoad(this, new PlayerLoadFactory()));
        Receive(new EnterGameRsp());
    }

    public ConnectedGame Game { get; }

    public LevelManager Level => LevelManager.Instance;

    public Actor Player => ActorManager.Instance.Player!;

    /// <summary>The progress of the scene and of the player's model.</summary>
    public float SceneProgress { get; set; } = 1;

    public int ScenesLoaded { get; private set; }

    public static PActor Describe(uint uid, EActorType type, Vector3 pos) => new()
    {
        uid = uid,
        actorType = (int)type,
        pos = ProtobufTool.ChangeVector3ToPVector3(pos),
        dir = ProtobufTool.ChangeVector3ToPVector3(Vector3.UnitX),
        props = new PActorPropSet(),
    };

    /// <param name="arrays">The members of a <see cref="CopyVOData"/>, as JSON.</param>
    public void SetNodes(int map, string arrays) => SetNodeFile(map, Record($$"""{ "copyVOData": { {{arrays}} } }"""));

    public void SetNodeFile(int map, byte[] bundle) => Install($"dup/info/map{map}.bndl", bundle);

    public void Install(string path, byte[] bundle) => package.Put("assets/res/" + Md5.ChangeFileNameToMd5(path, ""), bundle);

    public static byte[] Record(string json, string type = nameof(CopyConfig)) =>
        ContentStage.Bundle($"dup/info/{Guid.NewGuid():N}", ("nodes", type, Encoding.UTF8.GetBytes(json)));

    public void Receive(params Message[] messages)
    {
        foreach (var message in messages) Game.SendToGame(message);
        Game.Step();
    }

    /// <summary>Sends the transfer and the player, as the server does, and allows time to load.</summary>
    public void Load(int map)
    {
        var player = Describe(PlayerUid, EActorType.OnLinePlayer, Born);
        Receive(new TransferSceneRsp { sceneId = map }, new EnterDupRsp { role = player });
        Game.Step(1);
    }

    public void Enter(int map)
    {
        Load(map);
        Receive(new WaitForStartRsp());
        Assert.True(Level.IsRunning, string.Join('\n', Game.Stage.Errors));
    }

    /// <summary>Loses the connection and resumes the session. The server's messages about the map are up to the test.</summary>
    public void Reconnect()
    {
        Game.SetResponse(EProtocol.ReconnectReq, static () => new ReconnectRsp());
        NetworkStateManager.Instance.TryReconnect();
        Game.Step(0.5);
    }

    public int CountSent(EProtocol id) => Game.Sent.Count(sent => sent.Id == id);

    /// <param name="id">Needed only if the id is named differently from the class.</param>
    public T[] Sent<T>(EProtocol? id = null) where T : Message, new() =>
    [
        .. Game.Sent.Where(sent => sent.Id == (id ?? Enum.Parse<EProtocol>(typeof(T).Name)))
            .Select(static sent => ProtobufTool.PDeserialize<T>(sent.Packet[6..])),
    ];

    public void Dispose() => Game.Dispose();

    /// <param name="actors">The real factory whose start and end the actors need; null for the scene.</param>
    sealed class ScriptedLoad(MapStage stage, PlayerLoadFactory? actors) : AbstractLoadFactory
    {
        public override float Percent { get => stage.SceneProgress; set { } }

        public override void StartDownloadRes()
        {
            if (actors == null)
            {
                stage.ScenesLoaded++;
                return;
            }
            actors.StartDownloadRes();
            NetworkEventManager.Instance.RegisterEventHandler(EProtocol.EnterDupRsp, SkipPlayerModel);
        }

        public override void Destroy(string reason)
        {
            NetworkEventManager.Instance.RemoveEventHandler(EProtocol.EnterDupRsp, SkipPlayerModel);
            actors?.Destroy(reason);
        }

        public override void Reset() => actors?.Reset();

        /// <summary>The package has no models, and a player whose model fails to build ends the stay.</summary>
        static void SkipPlayerModel(int id, byte[] body)
        {
            ActorManager.Instance.RemoveEntityCreateRequest(ActorManager.Instance.Player);
            ActorManager.Instance.Player?.IsEntityCreated = true;
        }
    }
}
