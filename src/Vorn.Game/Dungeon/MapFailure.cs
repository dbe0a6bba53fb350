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

    /// <summary>Shown to the player; null for the general message.</summary>
    string? message;

    /// <param name="reason">Logged for the first failure only, since later ones follow from it. Null if already logged.</param>
    /// <param name="message">The first failure's is shown to the player. Null for the general message.</param>
    public void Report(string? reason, string? message = null)
    {
        if (isReported) return;
        if (reason != null) CustomDebug.LogError(reason);
        isReported = true;
        this.message = message;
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
            content = message ?? TextTable.GetTextByID(MessageText),
            okBtnText = TextTable.GetTextByID(ButtonText),
        });
        return true;
    }
}
