using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Returns the player to the login when a map cannot be entered. The return is deferred, because failures are noticed inside
/// message handlers and load callbacks, whose owners the reset destroys.
/// </summary>
sealed class MapFailure
{
    const int TitleText = 8796, MessageText = 310040, ButtonText = 5012;

    bool isReported;

    /// <param name="reason">Logged for the first failure only, since later ones follow from it. Null if already logged.</param>
    public void Report(string? reason)
    {
        if (!isReported && reason != null) CustomDebug.LogError(reason);
        isReported = true;
    }

    public bool ReturnToLoginIfReported()
    {
        if (!isReported) return false;
        isReported = false;
        MainUpdate.Instance.ReturnToLogin();
        MsgBoxManager.Instance.ShowMsgBox(new ShowMsgBoxReq
        {
            buttonCount = 1,
            title = TextTable.GetTextByID(TitleText),
            content = TextTable.GetTextByID(MessageText),
            okBtnText = TextTable.GetTextByID(ButtonText),
        });
        return true;
    }
}
