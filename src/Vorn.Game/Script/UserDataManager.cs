namespace Vorn.Core;

/// <summary>
/// This client's session and role. Both survive resets and are overwritten by the next login.
/// </summary>
public sealed class UserDataManager
{
    public static UserDataManager Instance => Shared.Of<UserDataManager>();

    public PlayerActorInfo playerActorInfo { get; } = new();

    /// <summary>The token that lets a new connection resume the session. Must never be logged.</summary>
    public string? Session { get; set; }

    // Shortcuts to playerActorInfo.

    /// <summary>The id of the role's actor on the current map.</summary>
    public uint playeruid { get => playerActorInfo.playeruid; set => playerActorInfo.playeruid = value; }

    /// <summary>The role's permanent database id.</summary>
    public long DBID { get => playerActorInfo.DBID; set => playerActorInfo.DBID = value; }
    public int ServerId { get => playerActorInfo.serverId; set => playerActorInfo.serverId = value; }
    public string? NickName { get => playerActorInfo.NickName; set => playerActorInfo.NickName = value; }
    public int roleType { get => playerActorInfo.roleType; set => playerActorInfo.roleType = value; }
    public int Sex { get => playerActorInfo.Sex; set => playerActorInfo.Sex = value; }
    public int Level { get => playerActorInfo.Level; set => playerActorInfo.Level = value; }
    public long Exp { get => playerActorInfo.GetExp(); set => playerActorInfo.SetExp(value); }
    public int title { get => playerActorInfo.titleId; set => playerActorInfo.titleId = value; }
    public int HonorID { get => playerActorInfo.honorID; set => playerActorInfo.honorID = value; }
    public int CreateTime { get => playerActorInfo.createTime; set => playerActorInfo.createTime = value; }
    public int MarryState { get => playerActorInfo.marryState; set => playerActorInfo.marryState = value; }
    public string? PartnerName { get => playerActorInfo.partnerName; set => playerActorInfo.partnerName = value; }
    public int BabyId { get => playerActorInfo.BabyId; set => playerActorInfo.BabyId = value; }
}
