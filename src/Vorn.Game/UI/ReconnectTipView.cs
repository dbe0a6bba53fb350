/*
 * Accepts calls for a reconnect tip without showing anything: the method bodies are empty, so tip
 * and showDelay are ignored.
 */
#pragma warning disable IDE0060
using Vorn.Engine;

namespace Vorn.UI;

public sealed class ReconnectTipView : Component
{
    public void Init() { }

    public void ShowReconnect(string tip) { }

    public void ShowConnecting(string tip, short showDelay) { }

    public void HideConnectTip() { }

    public void Hide() { }

    public void RefreshScreenSetting() { }
}
