namespace Vorn.Core;

/// <summary>What the framework has to know of the bag, which belongs to the scripts.</summary>
public sealed class BagManager : Singleton<BagManager>
{
    /// <summary>An experience guard is active: its owner's pet picks things up.</summary>
    public bool HaveExpGuard { get; set; }

    public void SetExpGuardValue(bool value) => HaveExpGuard = value;
}
