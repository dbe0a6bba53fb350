using CusProtobuf;
using Vorn.Net;

// What of maps and stories the core and the session call, until they are built: no map ever runs.
namespace Vorn.Core;

public sealed class LevelManager
{
    readonly LoginStage login = new();

    public static LevelManager Instance => Shared.Of<LevelManager>();

    public bool IsRunning { get; internal set; }

    public bool IsCheckingRes { get; set; }

    public int CurrentDupID { get; set; } = 1000;

    public float LoadingProgress { get; set; }

    public void Init()
    {
        NetworkEventManager.Instance.RegisterEventHandler((int)EProtocol.EnterGameRsp, OnReceiveEnterGameRsp);
        login.Init();
    }

    public void Update() { }

    public void ExitScene(string reason) { }

    public void RechooseRole() { }

    public void InOrOutBackground(bool isGoToToFront) { }

    public void Destroy()
    {
        login.Destroy();
        NetworkEventManager.Instance.RemoveEventHandler((int)EProtocol.EnterGameRsp, OnReceiveEnterGameRsp);
        Shared.Forget<LevelManager>();
    }

    void OnReceiveEnterGameRsp(int id, byte[] body)
    {
        OpResLoadManager.Instance.SetOpResDownState(false);
        var answer = ProtobufTool.PDeserialize<EnterGameRsp>(body);
        if (answer.playerIdSpecified) UserDataManager.Instance.DBID = answer.playerId;
        Config.GmEnable = answer.gmEnable;
        MainUpdate.Instance.CheckGMComponent();
        NotificationManager.Instance.PostCommand(NoticeCommand.LOGIN_SUCCEED);
    }
}

/// <summary>Takes the answer to the sign-in; the real one is there only while the login map is.</summary>
public sealed class LoginStage
{
    public void Init() => NetworkEventManager.Instance.RegisterEventHandler((int)EProtocol.AuthRsp, OnReceiveAuthRsp);

    public void Destroy() => NetworkEventManager.Instance.RemoveEventHandler((int)EProtocol.AuthRsp, OnReceiveAuthRsp);

    /// <summary>A refused sign-in changes nothing.</summary>
    static void OnReceiveAuthRsp(int id, byte[] body)
    {
        var answer = ProtobufTool.PDeserialize<AuthRsp>(body);
        if (answer.errCode == 0 && answer.sessionSpecified) UserDataManager.Instance.Session = answer.session;
    }
}

public sealed class StoryManager
{
    public static StoryManager Instance => Shared.Of<StoryManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<StoryManager>();
}

public sealed class CrossManager
{
    public static CrossManager Instance => Shared.Of<CrossManager>();

    public void Init() { }
}

public sealed class RobPVPManager
{
    public static RobPVPManager Instance => Shared.Of<RobPVPManager>();

    public void Init() { }

    public void Destroy() => Shared.Forget<RobPVPManager>();
}

public sealed class DupLoadFactory : AbstractLoadFactory
{
    public override float Percent { get; set; }

    public override void StartDownloadRes() => Percent = 1;

    public override void Destroy(string reason) { }
}
