using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

public enum ENPCOverheadState
{
    None,

    /// <summary>The NPC offers a task.</summary>
    CanPick,

    Processing,

    /// <summary>A task can be handed in.</summary>
    CanSend,

    Hide,
}

/// <summary>An NPC's name and task mark.</summary>
public sealed class NPCOverHeadComp() : HUDUIComp("npchud")
{
    const string NameId = "npcname", MarkId = "npcstate";
    const int canPickID = 1500010, canSendID = 1500011, processID = 1500012;

    int npcID;
    ENPCOverheadState currentState;
    ImageView? mark;

    // The sprite that the mark was last sized for.
    Sprite? markSprite;

    public override void Show(Actor actor)
    {
        npcID = (int)((actor.ActData as NPCData)?.npcID ?? 0);
        currentState = QueryState();
        base.Show(actor);
    }

    public override void OnLateProcess()
    {
        if (!actor.IsAlive())
        {
            hudComp?.Hide();
            return;
        }
        if (hudComp is { IsPanelShowing: false })
        {
            hudComp.Show();
            Refresh();
        }
        CheckNpcState();
        FitMark();
        Follow();
    }

    private protected override void FindElements(UICompInstance panel) => mark = panel.GetImageViewByID(MarkId);

    private protected override void SetData(UICompInstance panel, Actor owner)
    {
        panel.SetTextByID(NameId, nickname);
        var imageId = currentState switch
        {
            ENPCOverheadState.CanPick => canPickID,
            ENPCOverheadState.Processing => processID,
            ENPCOverheadState.CanSend => canSendID,
            _ => 0,
        };
        if (imageId == 0) panel.SetIDActive(MarkId, false);
        else panel.SetImageSpriteByID(MarkId, imageId);
    }

    /// <summary>A finished task is checked first, because the tracker also reports it as in progress.</summary>
    ENPCOverheadState QueryState() => TaskManager.Instance switch
    {
        var tasks when tasks.IsNPCGotFinishedTask(npcID) => ENPCOverheadState.CanSend,
        var tasks when tasks.IsNPCGotAcceptableTask(npcID) => ENPCOverheadState.CanPick,
        var tasks when tasks.IsNPCGotProcessingTask(npcID) => ENPCOverheadState.Processing,
        _ => ENPCOverheadState.Hide,
    };

    void CheckNpcState()
    {
        var state = QueryState();
        if (state == currentState) return;
        currentState = state;
        Refresh();
    }

    /// <summary>Gives the mark its sprite's size, which is only known once the sprite has loaded.</summary>
    void FitMark()
    {
        if (mark?.Object.Get<Image>()?.Sprite is not { } sprite || sprite == markSprite) return;
        markSprite = sprite;
        mark.SetNativeSize(adaptResolution: true);
    }
}
