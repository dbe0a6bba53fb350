using Vorn.Core;

namespace Vorn.UI;

/// <summary>Stand-in: the names and bars above actors.</summary>
public sealed class HUDManager
{
    public static HUDManager Instance => Shared.Of<HUDManager>();

    public void Init() => InfoCollectionManager.Instance.Init();

    public void Update() { }

    public void Reset() { }

    public void Destroy() { }

    public void ShowHUDName(Actor actor, EHUDType type) { }

    public void HideHUDName(Actor actor) { }

    public void DestoryHUDName() { } // sic

    public void DoWhenFullScreenUIOpen() { }

    public void DoWhenFullScreenUIClose() { }

    public void OnEnter() { }

    public void ResetShowHUDName(Actor actor) { }
}
