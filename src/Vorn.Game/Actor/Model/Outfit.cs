namespace Vorn.Core;

/// <summary>Where a model's head and body come from.</summary>
public enum AvatarDataType
{
    /// <summary>The actor's record.</summary>
    Server,

    /// <summary>The entity description.</summary>
    Enity, // sic

    /// <summary>The actor's costume.</summary>
    Config,
}

/// <summary>Chooses the skin parts of one actor's model, and keeps track of those that it wears.</summary>
sealed class Outfit(Actor actor, string boneName, List<string> entityParts)
{
    readonly string convertBoneName = PartNames.ConvertName(boneName);

    public string BoneName => boneName;

    public string[] partNames { get; set; } = [.. entityParts];

    /// <summary>Null unless the parts come from a costume.</summary>
    public ConfigAvatar? configAvatar { get; private set; }

    /// <summary>Keeps the entity's own parts if the chosen ones belong to another skeleton.</summary>
    public void UpdatePartName(AvatarDataType source)
    {
        var data = actor.ActData;
        if (source == AvatarDataType.Config)
        {
            var user = UserDataManager.Instance;
            var avatarId = CrossDressTable.GetAvatarIdByID(actor.CrossDressId, user.roleType, user.Sex);
            configAvatar = data.GetAvatarByBelongID((uint)avatarId, bCrossDress: true);
        }
        var (head, body) = source == AvatarDataType.Server
            ? (data.headName, data.bodyName)
            : (configAvatar?.headName, configAvatar?.bodyName);
        var dressed = PartNames.Dress(entityParts, head, body);
        if (IsMatchBone(dressed.ElementAtOrDefault(1), dressed[0])) partNames = dressed;
    }

    /// <summary>Goes back to the entity's own parts. Returns false if those are the current ones.</summary>
    public bool Undress()
    {
        if (partNames.SequenceEqual(entityParts)) return false;
        partNames = [.. entityParts];
        return true;
    }

    /// <summary>Returns the parts to wear with another head and body, or null if those belong to another skeleton.</summary>
    public string[]? With(string? head, string? body)
    {
        (head, body) = PartNames.FillHeadAndBodyIfEmpty(partNames, head, body);
        return IsMatchBone(head, body) ? PartNames.Change(partNames, head, body) : null;
    }

    bool IsMatchBone(string? head, string? body)
    {
        if (PartNames.Fits(head, convertBoneName) && PartNames.Fits(body, convertBoneName)) return true;
        var data = actor.ActData;
        CustomDebug.LogErrorFormat(
            "[Acotr] avatar数据与骨骼不匹配 serverId:{0},CurrentDupID:{1},PlayerID:{2},NickName:{3},sex:{4}," // sic
            + "career:{5},EntityID:{6},boneName:{7},converBoneName:{8},head:{9},body:{10},bodyID:{11},headID:{12}",
            data.serverId, LevelManager.Instance.CurrentDupID, data.PlayerID, data.NickName, data.sex, actor.TypeID,
            actor.EntityID, boneName, convertBoneName, head, body, data.bodyID, data.headID);
        return false;
    }
}
