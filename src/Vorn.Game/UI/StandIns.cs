using Vorn.Core;
using Vorn.Engine;

// Stubs for UI systems that other code already calls but that are not implemented yet.
namespace Vorn.UI;

/// <summary>Health bars of the boss or player being fought.</summary>
public sealed class BloodUIManager : HudStandIn
{
    public static BloodUIManager Instance => Shared.Of<BloodUIManager>();

    public bool CanShow { get; set; }
    public bool dupCanShow { get; set; }

    /// <summary>The actor shown in the player health bar.</summary>
    public ActorData? playerActorData => null;

    public BossBloodComp BossBloodPnl { get; } = new();
}

public sealed class BossBloodComp
{
    public void SetCrossServerTerritoryId(int id) { }
}

public sealed class MainIconManager
{
    public static MainIconManager Instance => Shared.Of<MainIconManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() { }

    public void ChangeLanguage() { }
}
