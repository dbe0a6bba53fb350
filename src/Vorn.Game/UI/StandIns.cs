using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

// What of the interface's later parts the others call, until it is built.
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

public sealed class BlackImgManager
{
    public static BlackImgManager Instance => Shared.Of<BlackImgManager>();

    public void Init() { }

    public void Reset() { }

    public void Destroy() { }
}

/// <summary>The bars of the boss and of the player who are being fought.</summary>
public sealed class BloodUIManager
{
    public static BloodUIManager Instance => Shared.Of<BloodUIManager>();

    public bool CanShow { get; set; }
    public bool dupCanShow { get; set; }

    /// <summary>Whom the player's bar shows.</summary>
    public object? playerActorData => null;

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

/// <summary>The numbers that fly off whoever is hit.</summary>
public sealed class FlynumManager
{
    public static FlynumManager Instance => Shared.Of<FlynumManager>();

    public void ChangeLanaguge() { } // sic
}
