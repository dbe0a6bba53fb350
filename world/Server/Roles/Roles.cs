/*
 * Keeps the roles in one database table and answers requests to create, delete and name them. A
 * session can list, find and delete only roles of its own account and realm, but a new name is
 * compared with the roles of all realms. Other classes attach their data through OpenTable, whose
 * records go when the role goes, and through Listing, which fills in list entries. For a player in
 * the game, Update changes the table and the player's role together.
 */
using CusProtobuf;

namespace Vorn.Server;

/// <summary>Stores the roles (player characters) of all accounts, and handles creating and deleting them.</summary>
sealed class Roles
{
    /// <summary>
    /// Outfit.Of has one entry per career, so a higher number here needs another outfit, or listing
    /// such a role throws.
    /// </summary>
    public const int Careers = 2;

    const int MaxRoles = 4, Sexes = 2;

    readonly Database database;
    readonly Table<Role> roles;
    readonly List<Action<long>> dependents = [];
    readonly TimeProvider time;
    readonly Random random;

    public Roles(Routes routes, Database database, TimeProvider time, Random random)
    {
        this.database = database;
        roles = new Table<Role>(database, "roles");
        this.time = time;
        this.random = random;
        routes.On<CreateRoleReq>(Create);
        routes.On<DelRoleReq>(Delete);
        routes.On<CreateNickReq>(Suggest);
    }

    /// <summary>Raised for each entry of a role list; listeners add what they store about the role.</summary>
    public event Action<Role, AuthRoleInfo>? Listing;

    /// <summary>Opens a table whose ids are role ids. Deleting a role deletes its record in the same transaction.</summary>
    public Table<T> OpenTable<T>(string name) where T : class
    {
        var table = new Table<T>(database, name);
        dependents.Add(table.Remove);
        return table;
    }

    /// <summary>
    /// Evaluated lazily: Listing is raised while the caller enumerates, and again on each further
    /// enumeration.
    /// </summary>
    public IEnumerable<AuthRoleInfo> List(Session session) => RolesOf(session).Select(role =>
    {
        var entry = role.ToEntry();
        Listing?.Invoke(role, entry);
        return entry;
    });

    /// <returns>Null if the role doesn't exist or belongs to another account or realm.</returns>
    public Role? Find(Session session, long id) => roles.Find(id) is { } role && Owns(session, role) ? role : null;

    public IEnumerable<Role> InRealm(int realm) => roles.All.Where(role => role.Realm == realm);

    /// <summary>
    /// Replaces the whole record, so derive the changed role from the player's current one, or
    /// other changes are lost. A rollback puts the previous role back, which keeps the player in
    /// step with the table.
    /// </summary>
    public void Update(Player player, Role changed)
    {
        var before = player.Role;
        roles.Put(changed.Id, changed);
        database.OnRollback(() => player.Role = before);
        player.Role = changed;
    }

    void Create(Session session, CreateRoleReq message)
    {
        var name = message.nick ?? "";
        // Defaults to 1 for clients that don't send the field.
        var sex = message.sexSpecified ? message.sex : 1;
        var response = new CreateRoleRsp();
        var error = Check(session, name, message.roleType, sex);
        if (error == EProtoErrorCode.Success)
            response.roleId = roles.Add(id =>
                new Role(id, session.Account, name, message.roleType, sex, time.GetUtcNow(), session.Realm)).Id;
        else
            response.errCode = (int)error;
        // Read after the insertion, so the list includes the new role; a refused request gets the
        // list as well.
        response.rolelist.AddRange(List(session));
        session.Send(response);
    }

    /// <summary>
    /// The first failed check decides the error code. With four roles in this realm, a fifth is
    /// refused before its name is looked at.
    /// </summary>
    EProtoErrorCode Check(Session session, string name, int career, int sex)
    {
        if (career is < 1 or > Careers || sex is < 1 or > Sexes) return EProtoErrorCode.RoleTypeError;
        if (RolesOf(session).Count() >= MaxRoles) return EProtoErrorCode.RoleNumUpLimit;
        var error = RoleNames.Check(name);
        if (error != EProtoErrorCode.Success) return error;
        return IsTaken(name) ? EProtoErrorCode.NameNotAvailable : EProtoErrorCode.Success;
    }

    void Delete(Session session, DelRoleReq message)
    {
        var response = new DelRoleRsp { roleId = message.roleId };
        // A role of another account or realm is reported as missing, just like an unknown id.
        if (Find(session, message.roleId) is null) response.retcode = (int)EProtoErrorCode.RoleNotExist;
        else if (session.Player?.Role.Id == message.roleId) response.retcode = ErrorCodes.Refused;
        else Remove(message.roleId);
        session.Send(response);
    }

    void Remove(long id) => database.Transaction(() =>
    {
        foreach (var remove in dependents) remove(id);
        roles.Remove(id);
    });

    void Suggest(Session session, CreateNickReq message)
    {
        // The name isn't reserved, so Create checks it again.
        var nick = RoleNames.Suggest(random, message.sex, (Language)message.languageType, IsTaken);
        session.Send(new CreateNickRsp { nick = nick });
    }

    /// <summary>
    /// Compares by appearance: a role named "Bill" also blocks "Bi11", since both are reduced to
    /// "BiII".
    /// </summary>
    bool IsTaken(string name) => roles.All.Any(role => RoleNames.LookAlike(role.Name, name));

    IEnumerable<Role> RolesOf(Session session) => roles.All.Where(role => Owns(session, role));

    static bool Owns(Session session, Role role) => role.Account == session.Account && role.Realm == session.Realm;
}
