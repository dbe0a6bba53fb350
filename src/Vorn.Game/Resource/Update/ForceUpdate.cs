using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>What follows from the answer to whether the program itself is too old.</summary>
static class ForceUpdate
{
    /// <param name="url">Where the store has a newer one.</param>
    /// <param name="goOn">Starts the game as it is.</param>
    /// <param name="onFailure">Called when the player has read that there was no answer.</param>
    public static void Answer(LoadingView.ELoadTipType tip, string url, BaseDelegate goOn, BaseDelegate onFailure)
    {
        if (tip == LoadingView.ELoadTipType.ForceReaTip) MainUpdate.Instance.ShowLoadingTip(tip, () => LeaveForStore(url, goOn));
        else if (tip == LoadingView.ELoadTipType.ForcePhpFile) MainUpdate.Instance.ShowLoadingTip(tip, onFailure);
        else goOn();
    }

    /// <param name="url">From the back end; without an address that can be shown, the game goes on as it is.</param>
    public static void LeaveForStore(string url, BaseDelegate goOn)
    {
        if (!Web.IsAddress(url, out _))
        {
            if (!string.IsNullOrEmpty(url)) App.Current.Log.Error($"The store's address is none that can be shown: '{url}'");
            goOn();
            return;
        }
        NativeInterfaceHelp.openApplicationMarket(url);
        MainUpdate.Instance.OnApplicationQuit();
        App.Current.Quit();
    }
}
