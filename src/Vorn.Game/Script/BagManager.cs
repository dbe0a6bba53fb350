namespace Vorn.Core;

/// <summary>The inventory state that C# code needs. The inventory itself is implemented in Lua.</summary>
public sealed class BagManager : Singleton<BagManager>
{
    /// <summary>An experience guard is active, so the player's pet picks up drops.</summary>
    public bool HaveExpGuard { get; set; }

    public void SetExpGuardValue(bool value) => HaveExpGuard = value;
}
