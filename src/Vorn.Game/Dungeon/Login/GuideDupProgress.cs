using Vorn.UI;

namespace Vorn.Core;

/// <summary>Stand-in: enters the login map without loading or showing anything.</summary>
public sealed class GuideDupProgress : AbstractDupProgress
{
    public override void OnEnter()
    {
        if (CheckCanEnter("GuideDup")) BeginStay();
    }

    public override void DoWhenResLoadFinish() => LoadingScreenManager.Instance.HideLoadingScreen();
}
