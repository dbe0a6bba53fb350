namespace Vorn.Core;

/// <summary>Stand-in: behaves like a world with one server.</summary>
public sealed class CrossManager
{
    public static CrossManager Instance => Shared.Of<CrossManager>();

    public void Init() { }

    public int GetCurrentServerId() => UserDataManager.Instance.ServerId;

    public bool EqualServerId(int serverId1, int serverId2) => serverId1 == serverId2;
}
