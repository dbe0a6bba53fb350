namespace Vorn.Core;

/// <summary>Stand-in: behaves like a world with one server.</summary>
public sealed class CrossManager
{
    public static CrossManager Instance => Shared.Of<CrossManager>();

    public int serverId => 0;

    public int serverType => 0;

    public void Init() { }

    public bool IsLocalServer(int serverId) =>
        serverId == 0 || ActorManager.Instance.Player is not { } player || serverId == player.ActData.serverId;

    public bool IsInvadeState() => false;

    public int GetCurrentServerId() => UserDataManager.Instance.ServerId;

    public bool EqualServerId(int serverId1, int serverId2) => serverId1 == serverId2;
}
