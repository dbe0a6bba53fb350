/*
 * Takes the player from account credentials through the role list into the game, as a state
 * machine that the page reads on each pass. SignIn fetches a token over the web and then
 * authenticates on the game connection; after that, request methods send a message and the handler
 * of the answer updates Step, Roles or ProposedName. Busy and Notice change together, through
 * Begin and End. The constructor registers the handlers with shared managers, so Close has to be
 * called once the flow is no longer needed.
 */
using System.Net;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Core;

enum SignInStep
{
    Account,
    RoleChoice,
    RoleCreation,
    InGame,
}

/// <summary>The way from a name and a password into the game, and what the page has to show on it.</summary>
sealed class SignInFlow
{
    /// <summary>
    /// Used for both registering and removing, so a handler added to this table is also taken off
    /// by Close.
    /// </summary>
    readonly Dictionary<EProtocol, BaseDelegate<int, byte[]>> handlers;

    public SignInFlow()
    {
        handlers = new Dictionary<EProtocol, BaseDelegate<int, byte[]>>
        {
            [EProtocol.AuthRsp] = OnAuthRsp,
            [EProtocol.CreateNickRsp] = OnCreateNickRsp,
            [EProtocol.CreateRoleRsp] = OnCreateRoleRsp,
            [EProtocol.DelRoleRsp] = OnDelRoleRsp,
            [EProtocol.RoleListRsp] = OnRoleListRsp,
            [EProtocol.SelectRoleRsp] = OnSelectRoleRsp,
            [EProtocol.EnterGameRsp] = OnEnterGameRsp,
        };
        foreach (var (id, handler) in handlers) NetworkEventManager.Instance.RegisterEventHandler(id, handler);
        NotificationManager.Instance.AddCommand(NoticeCommand.ReEnterLoginScene, OnReEnterLoginScene);
        NotificationManager.Instance.AddCommand(NoticeCommand.RECONNECT_SUCCEED, OnReconnectSucceed);
    }

    /// <summary>
    /// Can be set from outside because the page moves between choosing and creating a role without
    /// asking the server.
    /// </summary>
    public SignInStep Step { get; set; }

    /// <summary>Something was asked for and isn't answered yet.</summary>
    public bool Busy { get; private set; }

    /// <summary>What went wrong last, or what is being waited for.</summary>
    public string Notice { get; private set; } = "";

    /// <summary>
    /// Replaced as a whole by each list from the server; empty before the first one and after a
    /// return to the login page.
    /// </summary>
    public IReadOnlyList<AuthRoleInfo> Roles { get; private set; } = [];

    /// <summary>The role that was chosen.</summary>
    public AuthRoleInfo? Role { get; private set; }

    /// <summary>A name that the server has proposed for a new role; whoever takes it sets it back.</summary>
    public string? ProposedName { get; set; }

    /// <summary>A task that gets a token with the password, and with it signs in to the game server.</summary>
    public IEnumerator<Wait?> SignIn(string name, string password, bool register)
    {
        Begin("正在验证账号…");
        using var request = AccountService.Ask(register ? "User.register" : "User.login", name, password);
        yield return request;
        var (token, problem) = AccountService.Read(request);
        if (token == null)
        {
            End(problem);
            yield break;
        }
        Begin("正在连接服务器…");
        var server = Shared.Of<SignInServers>();
        // Set before connecting; EndSession takes it back if the connection or the authentication
        // fails.
        NetworkManager.Instance.SetNeedReconnectState(true);
        NetworkManager.Instance.Connect(server.GameHost, server.GamePort, IPAddress.TryParse(server.GameHost, out _), connected =>
        {
            // After a successful connection Busy stays set, and only OnAuthRsp ends the wait.
            if (connected) Send(EProtocol.AuthReq, new AuthReq { token = token, entryId = 1, platformId = 1 });
            else EndSession("无法连接服务器，请稍后再试");
        });
    }

    /// <summary>
    /// Doesn't call Begin, so the page stays usable while the proposal is under way.
    /// </summary>
    public void ProposeName(int career, int sex) =>
        Send(EProtocol.CreateNickReq, new CreateNickReq { roleType = career, sex = sex });

    public void Create(string name, int career, int sex)
    {
        Begin("正在创建角色…");
        Send(EProtocol.CreateRoleReq, new CreateRoleReq { nick = name, roleType = career, sex = sex });
    }

    public void Delete(AuthRoleInfo role)
    {
        Begin("正在删除角色…");
        Send(EProtocol.DelRoleReq, new DelRoleReq { roleId = role.id });
    }

    public void Enter(AuthRoleInfo role)
    {
        Begin("正在进入游戏…");
        // Remembered now because the handlers of the answers don't read a role from them.
        Role = role;
        Send(EProtocol.SelectRoleReq, new SelectRoleReq { id = role.id, language = 1 });
    }

    public void Close()
    {
        foreach (var (id, handler) in handlers) NetworkEventManager.Instance.RemoveEventHandler(id, handler);
        NotificationManager.Instance.RemoveCommand(NoticeCommand.ReEnterLoginScene, OnReEnterLoginScene);
        NotificationManager.Instance.RemoveCommand(NoticeCommand.RECONNECT_SUCCEED, OnReconnectSucceed);
    }

    static void Send(EProtocol id, Message message) =>
        NetworkManager.Instance.SendMessageToServer(new PackageForSend(id, ProtobufTool.PSerialize(message)));

    /// <summary>
    /// A code without a text of its own is shown as its number.
    /// </summary>
    static string Describe(int error) => (EProtoErrorCode)error switch
    {
        EProtoErrorCode.NickLenUpLimit => "名字太长了",
        EProtoErrorCode.NameNotAvailable => "这个名字已经有人用了",
        EProtoErrorCode.NickIllegal => "名字里有不能使用的字符",
        EProtoErrorCode.RoleNumUpLimit => "角色数量已达上限",
        EProtoErrorCode.RoleNotExist => "角色不存在",
        _ => $"服务器拒绝了请求（{error}）",
    };

    void Begin(string notice) => (Busy, Notice) = (true, notice);

    void End(string notice = "") => (Busy, Notice) = (false, notice);

    /// <summary>No session is left that the game might take up again by itself, after a pause for example.</summary>
    void EndSession(string notice = "")
    {
        End(notice);
        NetworkManager.Instance.SetNeedReconnectState(false);
    }

    /// <returns>Whether the server has done what was asked.</returns>
    bool Took(int error)
    {
        // Busy ends either way. Zero clears the notice, and any other code replaces it with its
        // description.
        End(error == 0 ? "" : Describe(error));
        return error == 0;
    }

    void OnAuthRsp(int id, byte[] body)
    {
        var answer = ProtobufTool.PDeserialize<AuthRsp>(body);
        if (Took(answer.errCode))
        {
            ShowRoles(answer.rolelist);
            return;
        }
        // Took has just put the refusal into Notice; it is passed on because EndSession would
        // otherwise blank it. Reconnecting is switched off before the connection is closed.
        EndSession(Notice);
        NetworkManager.Instance.Disconnect();
    }

    void ShowRoles(IEnumerable<AuthRoleInfo> roles)
    {
        Roles = [.. roles];
        // Also runs after a creation or deletion: with the last role gone, the player lands on the
        // creation page.
        Step = Roles.Count == 0 ? SignInStep.RoleCreation : SignInStep.RoleChoice;
    }

    void OnCreateNickRsp(int id, byte[] body) => ProposedName = ProtobufTool.PDeserialize<CreateNickRsp>(body).nick;

    void OnCreateRoleRsp(int id, byte[] body)
    {
        var answer = ProtobufTool.PDeserialize<CreateRoleRsp>(body);
        if (Took(answer.errCode)) ShowRoles(answer.rolelist);
    }

    void OnDelRoleRsp(int id, byte[] body)
    {
        // Only the result code is used here. The remaining roles are requested separately and
        // shown by OnRoleListRsp.
        if (Took(ProtobufTool.PDeserialize<DelRoleRsp>(body).retcode)) Send(EProtocol.RoleListReq, new RoleListReq());
    }

    void OnRoleListRsp(int id, byte[] body)
    {
        var answer = ProtobufTool.PDeserialize<RoleListRsp>(body);
        if (Took(answer.errCode)) ShowRoles(answer.rolelist);
    }

    /// <summary>
    /// Success leaves Step as it is; the game view waits for EnterGameRsp.
    /// </summary>
    void OnSelectRoleRsp(int id, byte[] body) => Took(ProtobufTool.PDeserialize<SelectRoleRsp>(body).errCode);

    void OnEnterGameRsp(int id, byte[] body) => Step = SignInStep.InGame;

    /// <summary>The answer that was being waited for is lost with the old connection.</summary>
    void OnReconnectSucceed(string command) => End();

    /// <summary>
    /// Forgets the account's roles and stops reconnecting, but doesn't close the connection itself.
    /// </summary>
    void OnReEnterLoginScene(string command)
    {
        EndSession();
        (Step, Roles, Role) = (SignInStep.Account, [], null);
    }
}
