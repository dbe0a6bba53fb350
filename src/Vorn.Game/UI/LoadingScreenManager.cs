/*
 * Passes requests to show or hide the loading screen on to the MainUpdate instance and keeps no
 * state itself.
 */
#pragma warning disable IDE0060
using Vorn.Core;

namespace Vorn.UI;

public sealed class LoadingScreenManager
{
    public static LoadingScreenManager Instance => Shared.Of<LoadingScreenManager>();

    public void ShowLoadingScreen(bool needShowLoading, LoadingView.ViewType viewType) => MainUpdate.Instance.ShowLoading(viewType);

    public void HideLoadingScreen() => MainUpdate.Instance.HideLoading();
}
