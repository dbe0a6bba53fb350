using Vorn.Core;

namespace Vorn.UI;

public sealed class LoadingScreenManager
{
    const int changeSceneFxID = 1307;

    public static LoadingScreenManager Instance => Shared.Of<LoadingScreenManager>();

    /// <param name="needShowLoading">False plays a transition effect over the scene instead.</param>
    public void ShowLoadingScreen(bool needShowLoading, LoadingView.ViewType viewType)
    {
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.ShowLoadingScreen);
        // The first access looks the camera up, which works only while the camera is enabled.
        _ = CamManager.Instance.MainCam;
        if (needShowLoading) MainUpdate.Instance.ShowLoading(viewType);
        else EffectManager.Instance.CreateUIEffect(changeSceneFxID);
    }

    public void HideLoadingScreen()
    {
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.HideLoadingScreen);
        MainUpdate.Instance.HideLoading();
    }
}
