namespace Vorn.Core;

/// <summary>
/// Chooses a drop for the Move state to walk to; the drop itself requests its pick-up. In a quick-pick map this state requests
/// all drops at once instead.
/// </summary>
public sealed class PlayerAIPickState() : PlayerAIState(EAIState.Pick)
{
    Actor? toPickItem;

    /// <summary>The drops of the current quick-pick batch that still exist.</summary>
    List<Actor>? toPickItemList;

    public override int JudgeCondition()
    {
        if (IsInFullAIState() && HasNavMission()) return (int)EAIState.Move;
        return ChooseDrop() != null ? (int)EAIState.Pick : JudgeBattle();
    }

    public override void DoInState()
    {
        if (LevelManager.Instance.isInQuickPickMap) RequestBatch();
        else if (ChooseDrop()?.ActStateControl is ItemStateControl drop) aiSharedData.pickPos = drop.TargetPos;
    }

    /// <summary>Forgets a drop once it is requested: if the server refuses, the player must not wait beside it.</summary>
    Actor? ChooseDrop() => toPickItem = toPickItem != null && DropFinder.IsEligible(toPickItem) ? toPickItem : FindPicker();

    void RequestBatch()
    {
        toPickItem = null;
        if (toPickItemList is null or []) toPickItemList = FindPickerList();
        if (toPickItemList is null or []) return;
        toPickItemList.RemoveAll(static drop => drop.ActStateControl is not ItemStateControl);
        PickItemListControl.Instance.WaitSendPickItemReq();
    }
}
