using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Net;

namespace Vorn.Core;

/// <summary>Stand-in: handles the login responses on any map, and shows no roles.</summary>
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
