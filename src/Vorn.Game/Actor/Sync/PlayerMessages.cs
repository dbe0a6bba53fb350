/*
 * Copies the server's values about the local role into the user data or the actor manager, then
 * posts a notice so that listeners can refresh. The new value is stored before the notice goes
 * out, so a listener that reads the user data finds it there. Handlers that compare old and new
 * must do so before storing. Where a message carries an error code, a failed request leaves the
 * stored state alone, apart from the PK mode.
 */
using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Applies the server's messages about the local player's own role.</summary>
static class PlayerMessages
{
    const int LevelUpEffect = 1003;

    /// <summary>Only experience from this source is announced on the screen.</summary>
    const int AnnouncedExpSource = 1;

    static UserDataManager User => UserDataManager.Instance;

    static ActorManager Actors => ActorManager.Instance;

    static NotificationManager Bus => NotificationManager.Instance;

    public static void OnReceiveAddExpRsp(AddExpRsp message)
    {
        // Must be read before the level is overwritten below, or it would be false for any
        // message. Going from 30 to 31 sets it; a repeated 31 doesn't.
        var hasLevelledUp = User.Level < message.level;
        User.Level = message.level;
        User.Exp = message.exp;
        if (hasLevelledUp)
        {
            Actors.Player?.OnChangeSceneFxState([LevelUpEffect]);
            Bus.PostCommand(NoticeCommand.PlayerLevelUp);
        }
        if (message.getWay != AnnouncedExpSource || message.addExp <= 0) return;
        // The rate is in hundredths of a percent and is rounded down: 2550 gives 25, and 99 gives
        // 0, which ExpLine leaves out.
        var bonus = (int)Math.Floor(message.expRate / 100.0);
        ScreenTextManager.Instance.Show(EScreenTextType.EExp, ExpLine(message.addExp, bonus));
        // The totals below grow only while the player's AI button is active, and only for
        // experience that was announced above.
        if (Actors.Player?.aiAgent is not PlayerAIAgent { IsAIButtonActive: true } agent) return;
        agent.autoFightExpSum += message.addExp;
        agent.autoFightAddExpRecevieNum++;
        agent.addExpRate = bonus;
    }

    public static void OnReceiveTitleUpLevelRsp(TitleUpLevelRsp message)
    {
        if (ShowIfError(message.errCode)) return;
        // A title that is lowered or unchanged is still stored, but only a higher id is announced.
        var hasRisen = User.title < message.titleId;
        User.title = message.titleId;
        if (hasRisen) Bus.PostCommand(NoticeCommand.PlayerTitleUp);
    }

    public static void OnReceiveChangeNameRsp(ChangeNameRsp message)
    {
        if (ShowIfError(message.errCode)) return;
        User.NickName = message.nowName;
        Bus.PostCommand(NoticeCommand.PlayerNameChange);
    }

    public static void OnReceiveSexChangeRsp(RoleSexChangedRsp message)
    {
        // A repeated value ends here, so listeners aren't notified without a change.
        if (User.Sex == message.sex) return;
        User.Sex = message.sex;
        Bus.PostCommand(NoticeCommand.PlayerSexChange);
    }

    /// <summary>The name is that of the player's partner.</summary>
    public static void OnReceiveNickNameChangeRsp(OnNickNameChangeRsp message)
    {
        if (User.PartnerName == message.nickName) return;
        User.PartnerName = message.nickName;
        Bus.PostCommand(NoticeCommand.PlayerPartnerNameChange);
    }

    /// <summary>The mode is taken whatever the error code is.</summary>
    public static void OnReceivePkModeRsp(SetPkModeRsp message) => Actors.Player?.ActData.PKMode = message.pkMode;

    public static void OnReceiveFreeVipHonorInfoRsp(SendFreeVipHonorInfoRsp message) => Actors.FreeVipHonorList = message.list;

    public static void OnReceiveRideMountRsp(RideMountRsp message)
    {
        if (message.errCode == 0) GameSetting.SetRideState(1);
    }

    public static void OnReceiveDownMountRsp(DownMountRsp message)
    {
        if (message.errCode == 0) GameSetting.SetRideState(0);
    }

    public static void OnDisplayKidRsp(DisplayKidRsp message)
    {
        if (message.errCode == 0) Actors.SetDisplayMyBaby(message.value);
    }

    public static void OnDemonSoulKidsInfoRsp(DemonSoulKidsInfoRsp message) => Actors.SetDisplayMyBaby(message.display);

    /// <param name="bonus">In percent.</param>
    static string ExpLine(long gained, int bonus) =>
        bonus >= 1 ? $"{ActorEventListener.expText}{gained}(+{bonus}%)" : $"{ActorEventListener.expText}{gained}";

    /// <summary>
    /// Returns true when the request failed, after showing the error's text, so that the caller can
    /// stop before it changes anything. Code 0 means success.
    /// </summary>
    static bool ShowIfError(int errCode)
    {
        if (errCode != 0) Bus.PostMessage(ENotificationInfo.showfloattip, ErrorTextTable.GetFinalShowTextByID(errCode));
        return errCode != 0;
    }
}
