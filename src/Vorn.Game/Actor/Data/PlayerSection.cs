/*
 * Merges a player message into an actor's record and posts a notification for the values that
 * listeners follow. Apply runs the steps in sequence: identity, standing, pets, marriage, shield
 * and guard points, then looks. Most members are guarded by their Specified flag, while the points
 * and the marriage state use -1 for absent. Later steps rely on earlier ones, as the marriage
 * title needs the career that the identity step stores.
 */
using System.Globalization;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Copies the present members of a property set's player section into a record, in a fixed order.</summary>
static class PlayerSection
{
    /// <summary>The only dungeon group that counts shields.</summary>
    const int ShieldDupGroup = 9700;

    /// <summary>The constant that lists a partner title for each career.</summary>
    const int PartnerTitlesConstant = 42203;

    public static void Apply(ActorData data, PPlayerProp? prop)
    {
        if (prop is null) return;
        ApplyIdentity(data, prop);
        ApplyStanding(data, prop);
        // The inner assignment keeps the item id, and the lookup turns the same id into the pet's
        // entity. An item id of 0 therefore clears the pet: petItemID becomes 0 and PetEntityID
        // becomes -1.
        if (prop.GuardianSpecified) data.PetEntityID = GetPetIDByItemID(data.petItemID = prop.Guardian);
        if (prop.Guardian2Specified) data.PetEntityID2 = GetPetIDByItemID(data.petItemID2 = prop.Guardian2);
        ApplyMarriage(data, prop);
        // Each maximum goes before its current value, so a handler of the second message sees both
        // new numbers.
        SetPoints(ref data.shieldMax, prop.shieldmax, ENotificationInfo.ShieldChange);
        SetPoints(ref data.shield, prop.shield, ENotificationInfo.ShieldChange);
        SetPoints(ref data.guardMax, prop.guardmax, ENotificationInfo.GuardChange);
        SetPoints(ref data.guard, prop.guard, ENotificationInfo.GuardChange);
        data.SetAvatar(prop.avatar, false);
        if (prop.chModelSpecified) data.ChModel = prop.chModel;
        if (prop.goddragonSpecified) data.GodDragon = prop.goddragon;
    }

    static void ApplyIdentity(ActorData data, PPlayerProp prop)
    {
        if (prop.serverNameSpecified) data.serverName = prop.serverName;
        if (prop.serverIdSpecified) data.serverId = prop.serverId;
        if (prop.levelSpecified) data.Level = prop.level;
        if (prop.sexSpecified) data.sex = prop.sex;
        if (prop.nickSpecified) data.Store(out data.NickName, prop.nick, ENotificationInfo.NickNameChange);
        if (prop.pkModeSpecified) data.PKMode = prop.pkMode;
        if (prop.playerIdSpecified) data.PlayerID = prop.playerId;
        // For a player the type id is the career, which FindPartnerTitle later uses as its
        // position in the title list.
        if (prop.roleTypeSpecified) data.TypeID = prop.roleType;
        if (prop.guildIdSpecified) data.guildID = prop.guildId;
        if (prop.guildNameSpecified) data.Store(out data.guildName, prop.guildName, ENotificationInfo.guildNameChange);
        if (prop.guildJobSpecified) data.Store(out data.guildJob, prop.guildJob, ENotificationInfo.guildNameChange);
        if (prop.teamIdSpecified) data.teamID = prop.teamId;
    }

    static void ApplyStanding(ActorData data, PPlayerProp prop)
    {
        if (prop.pkValueSpecified && prop.pkValue != data.pkValue) SetPkValue(data, prop.pkValue);
        if (prop.shieldtimesSpecified) SetShieldTimes(data, prop.shieldtimes);
        if (prop.dropOwnerSpecified) data.Store(out data.dropOwner, prop.dropOwner, ENotificationInfo.BossDropBelongUpdate);
        if (prop.hangupSpecified) data.Store(out data.hangup, prop.hangup, ENotificationInfo.OfflineHangupUpdate);
        if (prop.titleIdSpecified) SetTitle(data, prop.titleId);
        if (prop.headPortraitSpecified) data.headPortrait = prop.headPortrait;
        if (prop.honorIdSpecified)
        {
            // The text is stored before the id, because the id's message is what tells handlers to
            // look. A text that arrives without an id is ignored.
            data.honorText = prop.honorText;
            data.Store(out data.honorID, prop.honorId, ENotificationInfo.HonorChange);
        }
        // The free level can only raise the stored one, and only for a record with IsPlayer set:
        // with 3 stored, 2 is ignored and 5 is stored and announced.
        if (prop.freeVipLevelSpecified && prop.freeVipLevel > data.vipLevel && data.IsPlayer)
        {
            data.Store(out data.vipLevel, prop.freeVipLevel, ENotificationInfo.FreeVipUpdate);
        }
        if (prop.meditationStatusSpecified)
        {
            data.Store(out data.meditationState, prop.meditationStatus == 1, ENotificationInfo.meidtationState);
        }
    }

    static void SetPkValue(ActorData data, int value)
    {
        // The old state is read before it is overwritten, so that a message goes out only on a
        // real change. A change from 0 to 1 posts, while a change from -1 to 1 is silent.
        var before = data.showRedname;
        data.pkValue = value;
        data.showRedname = PKRuleTable.NeedShowRedName(value) ? 1 : 0;
        if (before != -1 && before != data.showRedname) data.Post(ENotificationInfo.RedNameStateChange);
    }

    static void SetShieldTimes(ActorData data, long count)
    {
        // Outside the shield group the count becomes -1 whatever the message says, and nothing is
        // posted. Inside it, only a positive count is stored.
        if (LevelManager.Instance.DupGroup != ShieldDupGroup) data.shieldTimes = -1;
        else if (count > 0) data.Store(out data.shieldTimes, count, ENotificationInfo.UpdateCastBuff);
    }

    static void SetTitle(ActorData data, int id)
    {
        // The sprite name is set ahead of the id, so that a TitleChange handler finds it in place.
        // An id that the table lacks leaves the name as it was.
        if (TitleTable.IsContainTitleData(id)) data.titleName = TitleTable.GetTitleDataStringByID(id, "sprite");
        data.Store(out data.titleID, id, ENotificationInfo.TitleChange);
    }

    /// <param name="value">-1, which is also what an absent member reads as, keeps the stored value.</param>
    static void SetPoints(ref long stored, long value, ENotificationInfo message)
    {
        // An unchanged value posts nothing, so a repeated property set stays quiet. A value of 0
        // is real: with 500 stored, 0 is stored and announced.
        if (value == -1 || value == stored) return;
        stored = value;
        NotificationManager.Instance.PostMessage(message);
    }

    /// <summary>A pet item stores the pet's entity id in place of a model name. Returns -1 for no pet.</summary>
    static int GetPetIDByItemID(int input)
    {
        if (input == 0) return -1;
        if (ItemTable.GetModel(input) is { Length: > 0 } model)
        {
            // The model text is read as a number, so "1205" gives entity 1205. Text that does not
            // parse gives -1 without a log entry; only a missing model is logged.
            return int.TryParse(model, NumberStyles.Integer, CultureInfo.InvariantCulture, out var entity) ? entity : -1;
        }
        CustomDebug.Log($"id为:{input}的小精灵找不到");
        return -1;
    }

    static void ApplyMarriage(ActorData data, PPlayerProp prop)
    {
        // Here -1 means that the message says nothing about marriage. Any other state is stored
        // even when no partner name comes with it, but MarryStateChange is posted only with a
        // name.
        if (prop.isMarry == -1) return;
        data.marryState = prop.isMarry;
        if (!prop.nickNameSpecified) return;
        // A title that was found is kept on the record and not looked up again, even if the career
        // changes later. A failed lookup leaves null, so the next name tries once more.
        data.weddingNick ??= FindPartnerTitle(data.TypeID);
        // A career without a title shows the partner's bare name.
        var title = CustomDebug.SafeFormat(data.weddingNick ?? "{0}", prop.nickName);
        data.Store(out data.partnerName, title, ENotificationInfo.MarryStateChange);
    }

    /// <summary>
    /// Careers count from 1 and the list from 0, so career 1 takes the first entry. An index
    /// outside the list, such as -1 for career 0, gives null, as does an entry that does not
    /// convert to a number.
    /// </summary>
    static string? FindPartnerTitle(int career) =>
        ConstText.List(PartnerTitlesConstant).ElementAtOrDefault(career - 1) is { } entry
        && ConstText.ToInt(PartnerTitlesConstant, entry) is { } row
            ? MarryNickTable.GetNickNameECont(row)
            : null;
}
