using System.Numerics;
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>An actor for each role of the account. The chosen one stands at the marker; the others are out of sight.</summary>
sealed class LoginRoles
{
    static readonly Vector3 OffStage = new(-500);

    /// <summary>In the order of the role list; null until a list has been built.</summary>
    List<Actor>? actors;

    /// <summary>The role list that the actors show; null until one has been built.</summary>
    public List<AuthRoleInfo>? Roles { get; private set; }

    public bool HasActors => actors is { Count: > 0 };

    /// <summary>True once a list has been built, even an empty one, and all of its models are ready.</summary>
    public bool ActorLoadFinish() => actors?.TrueForAll(static actor => actor.IsEntityCreated) == true;

    /// <summary>The actors have the uids 1 to n. An existing actor is reused as it is, with the look that it has.</summary>
    public void CreateSelectActors(List<AuthRoleInfo> roles, Transform marker)
    {
        Roles = roles;
        actors = [.. roles.Select((role, index) => CreateActor(index, role, marker))];
        foreach (var actor in actors) ActorManager.Instance.AppendToLoadingCheckList(actor);
        ActorManager.Instance.FinishLoadingCheckAppending();
    }

    /// <param name="id">An index into the role list; -1 hides all roles.</param>
    public void ChooseIndex(int id, Transform marker)
    {
        for (var i = 0; i < actors?.Count; i++) actors[i].Pos = i == id ? marker.Position : OffStage;
    }

    static Actor CreateActor(int index, AuthRoleInfo role, Transform marker)
    {
        var props = new PPlayerProp { roleType = role.career, avatar = role.avatar, sex = role.sex };
        var yaw = marker.Euler.Y - 90;
        return ActorManager.Instance.CreateLoginPlayer((uint)index + 1, props, marker.Position, yaw, role.flowLightId);
    }
}
