using Vorn.Core;

namespace Vorn.UI;

/// <summary>A countdown after which a tutorial pointer is shown.</summary>
/// <param name="configTime">Seconds.</param>
public sealed class GuideDelayShow(
    uint guideId, float configTime, GuideShowInfo showInfo, BaseDelegate<uint, GuideShowInfo> callBack)
{
    float time;
    bool isCounting;

    internal uint GuideId => guideId;

    /// <summary>A running countdown goes on undisturbed.</summary>
    internal void Start()
    {
        if (!isCounting)
        {
            time = configTime;
            isCounting = true;
        }
    }

    internal void Update(float seconds)
    {
        if (!isCounting || (time -= seconds) > 0) return;
        // The elements of an opening panel aren't in position yet, and slow frames can outlast the delay.
        if (showInfo.Panel?.Status == UICompInstance.PanelStatus.ResLoaded) return;
        isCounting = false;
        callBack(guideId, showInfo);
    }
}
