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

    /// <param name="url">From the back end. If it is not a valid web URL, the game continues without updating.</param>
    public static void OpenStoreAndQuit(string url, BaseDelegate next)
    {
        if (!Web.IsHttpUrl(url, out _))
        {
            if (!string.IsNullOrEmpty(url)) App.Current.Log.Error($"The store URL is not a web URL: '{url}'");
            next();
            return;
        }
        NativeInterfaceHelp.openApplicationMarket(url);
        MainUpdate.Instance.OnApplicationQuit();
        App.Current.Quit();
    }
}
