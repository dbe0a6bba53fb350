using Vorn.Core;

namespace Vorn.UI;

/// <summary>Shows a health bar for the boss or player being fought, and overheads for the monsters in the fight.</summary>
public sealed class BloodUIManager
{
    BossBloodComp? bossBloodPnl;
    PlayerBloodComp? playerBloodPnl;
    bool isInDup;

    public static BloodUIManager Instance => Shared.Of<BloodUIManager>();

    /// <summary>Set by the scripts. While false, the bars are hidden but targets are still tracked.</summary>
    public bool CanShow { get; set; }

    /// <summary>Set by the scripts. While false, the bars are hidden and targets are not tracked.</summary>
    public bool dupCanShow { get; set; }

    /// <summary>The player or statue in the player bar, for the scripts.</summary>
    public ActorData? playerActorData { get; set; }

    public BossBloodComp BossBloodPnl => bossBloodPnl ??= new BossBloodComp();

    public PlayerBloodComp PlayerBloodPnl => playerBloodPnl ??= new PlayerBloodComp();

    public void Init() => isInDup = false;

    public void OnEnter() => isInDup = true;

    public void OnExit()
    {
        bossBloodPnl?.OnDestroy();
        playerBloodPnl?.OnDestroy();
        isInDup = false;
        bossBloodPnl = null;
        playerBloodPnl = null;
        playerActorData = null;
    }

    public void Reset() => OnExit();

    public void OnDestroy() => OnExit();

    public void Update()
    {
        if (!isInDup) return;
        if (!CanShow || !dupCanShow)
        {
            bossBloodPnl?.Hide();
            playerBloodPnl?.Hide();
        }
        if (!dupCanShow) return;
        var targets = BattleTargetManager.Instance;
        targets.FindClosestEnemysToPlayer();
        foreach (var actor in targets.GetHideTargets) HideOld(actor);
        foreach (var actor in targets.GetShowTargets) ShowNew(actor);
        bossBloodPnl?.Update();
        playerBloodPnl?.Update();
    }

    /// <summary>Fills the bars again: a language change resets the texts of all panels.</summary>
    internal void ChangeLanguage()
    {
        bossBloodPnl?.RefreshAll();
        playerBloodPnl?.RefreshAll();
    }

    void ShowNew(Actor actor)
    {
        var (data, hud) = (actor.ActData, HUDManager.Instance);
        if (HasPlayerBar(data))
        {
            playerActorData = data is OnLinePlayerData or StoneData ? data : null;
            PlayerBloodPnl.Show(actor);
        }
        else if (data is OnLineMonsterData monster)
        {
            if (monster.IsBoss()) BossBloodPnl.Show(actor);
            if (monster.NeedShowNameHud()) hud.ShowHUDName(actor, EHUDType.MonsterOverheadName);
            if (monster.FruitIndex != 0) hud.ShowHUDName(actor, EHUDType.Fruit);
        }
        else if (data.ActorType == EActorType.Collection)
        {
            hud.ShowHUDName(actor, EHUDType.MonsterOverheadName);
        }
    }

    void HideOld(Actor actor)
    {
        if (HasPlayerBar(actor.ActData))
        {
            playerBloodPnl?.Hide();
            playerActorData = null;
        }
        else if (actor.ActData is OnLineMonsterData monster)
        {
            if (monster.IsBoss()) bossBloodPnl?.Hide();
            if (monster.NeedShowNameHud()) HUDManager.Instance.HideHUDName(actor);
        }
    }

    static bool HasPlayerBar(ActorData data) => data.ActorType is EActorType.OnLinePlayer or EActorType.Stone;
}
