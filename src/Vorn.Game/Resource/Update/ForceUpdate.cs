using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Acts on the result of the check for a mandatory app update.</summary>
static class ForceUpdate
{
    /// <param name="url">The store page of the newer app.</param>
    /// <param name="next">Continues with the current app.</param>
    /// <param name="onFailure">Called when the player dismisses the "request failed" dialog.</param>
    public static void HandleResult(LoadingView.ELoadTipType tip, string url, BaseDelegate next, BaseDelegate onFailure)
    {
        if (tip == LoadingView.ELoadTipType.ForceReaTip)
        {
            MainUpdate.Instance.ShowLoadingTip(tip, () => OpenStoreAndQuit(url, next));
        }
        else if (tip == LoadingView.ELoadTipType.ForcePhpFile) MainUpdate.Instance.ShowLoadingTip(tip, onFailure);
        else next();
    }

    /// <param name="url">
    /// From the back end. Only a web URL is opened, but the outdated app quits in any case; empty means that there is no store
    /// page, and the game continues.
    /// </param>
    public static void OpenStoreAndQuit(string url, BaseDelegate next)
    {
        if (string.IsNullOrEmpty(url))
        {
            next();
            return;
        }
        if (Web.IsHttpUrl(url, out _)) NativeInterfaceHelp.openApplicationMarket(url);
        else App.Current.Log.Error($"The store URL is not a web URL: '{url}'");
        MainUpdate.Instance.OnApplicationQuit();
        App.Current.Quit();
    }
}
