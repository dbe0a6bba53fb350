using CusProtobuf;

namespace Vorn.Core;

/// <summary>Stores the role's data, which the server sends when the role enters the game.</summary>
static class RoleEntry
{
    public static void Store(EnterGameRsp response)
    {
        if (!response.playerIdSpecified) return;
        UserDataManager.Instance.DBID = response.playerId;
        if (response.gmEnable == Config.GmEnable) return;
        Config.GmEnable = response.gmEnable;
        MainUpdate.Instance.CheckGMComponent();
    }

    public static void Store(RoleInitRsp role)
    {
        var user = UserDataManager.Instance;
        // A role without a title would otherwise show the sprite of the role before.
        user.playerActorInfo.titleName = null;
        user.title = role.title;
        user.Exp = role.exp;
        user.Level = role.level;
        user.DBID = role.id;
        user.NickName = role.nick;
        user.roleType = role.roleType;
        user.HonorID = role.honor;
        user.CreateTime = role.createTime;
        user.MarryState = role.isMarry;
        user.PartnerName = role.nickName;
        user.Sex = role.sex;
    }
}
