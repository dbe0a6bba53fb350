/*
 * Listens for a fixed set of game commands and passes each to its own hook method, all of which
 * are empty. InitSdk starts this once: it calls OnOpenApp, then subscribes OnCommandBack, which
 * picks the hook by command name. The set of subscribed commands keeps repeated adding and
 * removing harmless. Hooks without a command run only when called directly. Two helpers build keys
 * that include the account's or the role's identity.
 */
using System.Collections.Immutable;
using System.Globalization;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// The hook for an ad attribution service (install source and player progress). No service is integrated: the progress
/// events arrive here and are dropped.
/// </summary>
public sealed class AttributionManager
{
    /// <summary>
    /// Has to agree with the switch in OnCommandBack: a command listed only here arrives and is
    /// ignored, and one handled only there is never subscribed by AddAllCommands.
    /// </summary>
    static readonly ImmutableArray<string> commandList =
    [
        NoticeCommand.FIRST_RECHARGE_FINISH,
        NoticeCommand.HOT_RES_DATA_BACK,
        NoticeCommand.HOT_RES_END,
        NoticeCommand.ENTER_CREATE_ROLE_MSG,
        NoticeCommand.CREATE_ROLE_MSG,
        NoticeCommand.ENTER_GAME_MSG,
        NoticeCommand.GUIDE_COMPLETE,
    ];

    /// <summary>
    /// The commands subscribed at present, kept in step by AddAllCommands and RemoveCommand.
    /// </summary>
    readonly HashSet<string> listeningCommands = [];
    bool isInited;

    [ForScripts]
    public AttributionManager() { }

    [ForScripts]
    public static AttributionManager Instance => Shared.Of<AttributionManager>();

    [ForScripts]
    public void InitSdk()
    {
        // Later calls do nothing, even after RemoveAllCommands, which leaves the flag set;
        // AddAllCommands is then the way to subscribe again.
        if (isInited) return;
        // Called directly because no command in the list stands for opening the app.
        OnOpenApp();
        AddAllCommands();
        isInited = true;
    }

    public void AddAllCommands()
    {
        foreach (var command in commandList)
        {
            // Add returns false for a command already in the set, so calling this method twice
            // doesn't subscribe the handler twice.
            if (listeningCommands.Add(command)) NotificationManager.Instance.AddCommand(command, OnCommandBack);
        }
    }

    public void RemoveAllCommands()
    {
        foreach (var command in commandList) RemoveCommand(command);
    }

    public void RemoveCommand(string? command)
    {
        // Null and commands that aren't subscribed are ignored. Remove tests and updates the set
        // in one step, so a second call for the same command stops here.
        if (command == null || !listeningCommands.Remove(command)) return;
        NotificationManager.Instance.RemoveCommand(command, OnCommandBack);
    }

    public void OnCommandBack(string command)
    {
        // There is no default case, so an unlisted command has no effect.
        switch (command)
        {
            case NoticeCommand.FIRST_RECHARGE_FINISH: OnFirstChargeFinish(); break;
            case NoticeCommand.HOT_RES_DATA_BACK: OnConnectCdnSuccess(); break;
            case NoticeCommand.HOT_RES_END: OnLoadingFinish(); break;
            case NoticeCommand.ENTER_CREATE_ROLE_MSG: OnEnterCharacterCreate(); break;
            case NoticeCommand.CREATE_ROLE_MSG: OnCharacterCreate(); break;
            case NoticeCommand.ENTER_GAME_MSG: OnEnterGame(); break;
            case NoticeCommand.GUIDE_COMPLETE: OnGuideFinish(); break;
        }
    }

    /// <summary>Returns a key scoped to the current account.</summary>
    [ForScripts]
    public string GetAccountRelatedKey(string originKey) =>
        $"platform_{SDKManager.Instance.GetPlatformUniqueSign()}_key_{originKey}";

    /// <summary>Returns a key scoped to the current role.</summary>
    [ForScripts]
    public string GetRoleRelatedKey(string originKey) =>
        string.Create(CultureInfo.InvariantCulture, $"dbid_{UserDataManager.Instance.DBID}_key_{originKey}");

#pragma warning disable IDE0060 // The event hooks are empty, so their parameters are unused.

    [ForScripts] public void OnOpenApp() { }
    [ForScripts] public void OnConnectCdnSuccess() { }
    /// <summary>
    /// Has no command of its own, unlike OnConnectCdnSuccess, so progress has to be reported by a
    /// direct call.
    /// </summary>
    [ForScripts] public void OnConnectCdnPercent(float percent) { }
    [ForScripts] public void OnLoadingFinish() { }
    /// <summary>
    /// Not reached from OnCommandBack either; the login code has to call it.
    /// </summary>
    [ForScripts] public void OnLoginFinish() { }
    [ForScripts] public void OnEnterCharacterCreate() { }
    [ForScripts] public void OnCharacterCreate() { }
    [ForScripts] public void OnEnterGame() { }
    [ForScripts] public void OnGuideFinish() { }
    [ForScripts] public void OnShopVisit() { }
    /// <summary>
    /// Reached through FIRST_RECHARGE_FINISH, although the hooks around it have no command.
    /// </summary>
    [ForScripts] public void OnFirstChargeFinish() { }
    /// <summary>
    /// This hook and those below it depend on direct calls, since their arguments couldn't come
    /// from OnCommandBack, which receives only the command's name.
    /// </summary>
    [ForScripts] public void OnLevelUp(int preLv, int curLv) { }
    [ForScripts] public void OnVipUp(int preVip, int curVip) { }
    [ForScripts] public void OnClickDiamond(int num) { }
    [ForScripts] public void OnClickCard(int num) { }
    [ForScripts] public void OnClickBox(int num) { }
    [ForScripts] public void OnPurchaseDiamond(int num) { }
    [ForScripts] public void OnPurchaseCard(int num) { }
    [ForScripts] public void OnPurchaseBox(int num) { }
    [ForScripts] public void OnPurchase(string revenue, string orderId, string currency, string goodsId, string goodsType) { }
    [ForScripts] public void AddEventToUploadList(string eventName) { }
    [ForScripts] public void UploadRichEvent(string eventName, Dictionary<string, string> eventValues) { }
}
