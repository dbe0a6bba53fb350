using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

// Stubs for UI systems that other code already calls but that are not implemented yet.
namespace Vorn.UI;

public sealed class HUDManager
{
    public static HUDManager Instance => Shared.Of<HUDManager>();

    public void Init() => InfoCollectionManager.Instance.Init();

    public void Update() { }

    public void Reset() { }

    public void Destroy() { }

    public void DestoryHUDName() { } // sic

    public void DoWhenFullScreenUIOpen() { }

    public void DoWhenFullScreenUIClose() { }
}

/// <summary>Health bars of the boss or player being fought.</summary>
public sealed class BloodUIManager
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

public sealed class BattleInputManager
{
    public static BattleInputManager Instance => Shared.Of<BattleInputManager>();

    public bool CanShow { get; set; }

    public void Destroy() => Shared.Forget<BattleInputManager>();
}

public sealed class GuideLogicManager
{
    public static GuideLogicManager Instance => Shared.Of<GuideLogicManager>();

    public void Init() { }

    public void InitInfo(List<GuideECont> econtList) { }

    public void Update() { }

    public void LateUpdate() { }

    public void Reset(bool isResetRole) { }

    public void Destroy() => Shared.Forget<GuideLogicManager>();
}

public sealed class TaskManager
{
    public static TaskManager Instance => Shared.Of<TaskManager>();

    public void Init() { }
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

/// <summary>Floating damage numbers.</summary>
public sealed class FlynumManager
{
    public static FlynumManager Instance => Shared.Of<FlynumManager>();

    public void ChangeLanaguge() { } // sic
}
