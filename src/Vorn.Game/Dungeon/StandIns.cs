using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Net;
using Vorn.UI;

// Stubs for the map and cut-scene classes that the core and session code call. Not implemented yet: no map ever runs.
namespace Vorn.Core;

public sealed class LevelManager
{
    public static LevelManager Instance => Shared.Of<LevelManager>();

    internal LoginStage Login { get; } = new();

    public bool IsRunning { get; internal set; }

    public bool IsCheckingRes { get; set; }

    public int CurrentDupID { get; set; } = 1000;

    public int DupGroup { get; set; }

    public EdupTypeECont CurDupType { get; set; }

    public bool AutoPickForbit { get; set; } // sic

    public void Init()
    {
        NetworkEventManager.Instance.RegisterEventHandler((int)EProtocol.EnterGameRsp, OnReceiveEnterGameRsp);
        Login.Init();
    }

    public void Update() { }

    public void ExitScene(string reason) { }

    public void RechooseRole() { }

    public void InOrOutBackground(bool isGoToToFront) { }

    public void Destroy()
    {
        Login.Destroy();
        NetworkEventManager.Instance.RemoveEventHandler((int)EProtocol.EnterGameRsp, OnReceiveEnterGameRsp);
        Shared.Forget<LevelManager>();
    }

    [MethodImpl(CodePatch.Replaceable)]
    void OnReceiveEnterGameRsp(int id, byte[] body)
    {
        OpResLoadManager.Instance.SetOpResDownState(false);
        var response = ProtobufTool.PDeserialize<EnterGameRsp>(body);
        if (response.playerIdSpecified) EnterAs(response);
        NotificationManager.Instance.PostCommand(NoticeCommand.LOGIN_SUCCEED);
    }

    static void EnterAs(EnterGameRsp response)
    {
        UserDataManager.Instance.DBID = response.playerId;
        if (response.gmEnable == Config.GmEnable) return;
        Config.GmEnable = response.gmEnable;
        MainUpdate.Instance.CheckGMComponent();
    }
}

/// <summary>
/// Handles the login responses. The full version will exist only on the login map and display the roles there.
/// </summary>
public sealed class LoginStage
{
    /// <summary>The roles that the player may choose from.</summary>
    internal IReadOnlyList<AuthRoleInfo> Roles { get; private set; } = [];

    /// <summary>The next screen is role creation or the game itself, not role selection.</summary>
    internal bool needPreloadRoleActor { get; private set; }

    public void Init()
    {
        NetworkEventManager.Instance.RegisterEventHandler(EProtocol.AuthRsp, OnGetAuthRsp);
        NetworkEventManager.Instance.RegisterEventHandler(EProtocol.RoleListRsp, OnRoleListRsp);
    }

    public void Destroy()
    {
        NetworkEventManager.Instance.RemoveEventHandler(EProtocol.AuthRsp, OnGetAuthRsp);
        NetworkEventManager.Instance.RemoveEventHandler(EProtocol.RoleListRsp, OnRoleListRsp);
    }

    /// <summary>A rejected login changes nothing.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void OnGetAuthRsp(int id, byte[] body)
    {
        var response = ProtobufTool.PDeserialize<AuthRsp>(body);
        if (response.errCode != 0) return;
        if (response.sessionSpecified) UserDataManager.Instance.Session = response.session;
        Roles = response.rolelist;
        needPreloadRoleActor |= Roles.Count == 0 || response.quick_login == 1;
        if (Roles.Count == 0) NotificationManager.Instance.PostMessage(ENotificationInfo.randomCreateRoleCareer, null);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnRoleListRsp(int id, byte[] body)
    {
        var response = ProtobufTool.PDeserialize<RoleListRsp>(body);
        if (response.errCode == 0) Roles = response.rolelist;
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
