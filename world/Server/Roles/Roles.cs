using CusProtobuf;

namespace Vorn.Server;

/// <summary>The roles of all accounts.</summary>
sealed class Roles
{
    const int MaxRoles = 4;
    const int Careers = 4;
    const int Sexes = 2;

    readonly Table<Role> roles;
    readonly TimeProvider time;
    readonly Random random;

    public Roles(Routes routes, Journal journal, TimeProvider time, Random random)
    {
        roles = journal.Open<Role>("roles");
        this.time = time;
        this.random = random;
        routes.On<RoleListReq>(List);
        routes.On<CreateRoleReq>(Create);
        routes.On<DelRoleReq>(Delete);
        routes.On<CreateNickReq>(Suggest);
    }

    public IEnumerable<AuthRoleInfo> List(Session session) => Of(session).Select(role => role.ToEntry());

    /// <returns>Null when there is no such role, or it is another account's or another realm's.</returns>
    public Role? Find(Session session, long id) => roles.Find(id) is { } role && IsOf(session, role) ? role : null;

    public IEnumerable<Role> InRealm(int realm) => roles.All.Where(role => role.Realm == realm);

    void List(Session session, RoleListReq message)
    {
        var answer = new RoleListRsp();
        answer.rolelist.AddRange(List(session));
        session.Send(answer);
    }

    void Create(Session session, CreateRoleReq message)
    {
        var name = message.nick ?? "";
        // A client that knows no sexes gets the first.
        var sex = message.sexSpecified ? message.sex : 1;
        var answer = new CreateRoleRsp();
        var error = Check(session, name, message.roleType, sex);
        if (error == EProtoErrorCode.Success)
            answer.roleId = roles.Add(id =>
                new Role(id, session.Account, name, message.roleType, sex, time.GetUtcNow(), session.Realm)).Id;
        else
            answer.errCode = (int)error;
        answer.rolelist.AddRange(List(session));
        session.Send(answer);
    }

    EProtoErrorCode Check(Session session, string name, int career, int sex)
    {
        if (career is < 1 or > Careers || sex is < 1 or > Sexes) return EProtoErrorCode.RoleTypeError;
        if (Of(session).Count() >= MaxRoles) return EProtoErrorCode.RoleNumUpLimit;
        var error = RoleNames.Check(name);
        if (error != EProtoErrorCode.Success) return error;
        return IsTaken(name) ? EProtoErrorCode.NameNotAvailable : EProtoErrorCode.Success;
    }

    void Delete(Session session, DelRoleReq message)
    {
        var answer = new DelRoleRsp { roleId = message.roleId };
        if (Find(session, message.roleId) is null) answer.retcode = (int)EProtoErrorCode.RoleNotExist;
        else if (session.Player?.Role.Id == message.roleId) answer.retcode = (int)EProtoErrorCode.SystemError;
        else roles.Remove(message.roleId);
        session.Send(answer);
    }

    void Suggest(Session session, CreateNickReq message) =>
        session.Send(new CreateNickRsp { nick = RoleNames.Suggest(random, message.sex, IsTaken) });

    bool IsTaken(string name) => roles.All.Any(role => Names.Same(role.Name, name));

    IEnumerable<Role> Of(Session session) => roles.All.Where(role => IsOf(session, role));

    static bool IsOf(Session session, Role role) => role.Account == session.Account && role.Realm == session.Realm;
}
