namespace Vorn.Core;

/// <summary>A scripted character's state follows its story progress, and queues one motion when it starts.</summary>
public abstract class SceneAIState : BaseAIState
{
    private protected SceneAIState(EAIState key) => currentState = key;

    public override int JudgeCondition() => (int)(aiSharedData.sceneAIState switch
    {
        ESceneAIState.Play => EAIState.Story,
        ESceneAIState.Open => EAIState.Fun,
        _ => EAIState.Idle,
    });
}

public sealed class SceneAIIdleState() : SceneAIState(EAIState.Idle)
{
    public override bool StartState()
    {
        player.EnqueueCommand(IdleMotionCommand.InPlace(player));
        return true;
    }
}

/// <summary>Plays the first story group once. The character then stays in its last pose.</summary>
public sealed class SceneAIStoryState() : SceneAIState(EAIState.Story)
{
    public override bool StartState()
    {
        player.EnqueueCommand(new StoryMotionCommand(0) { pos = player.Pos, groupIndex = 0, groupID = 0 });
        return true;
    }

    public override int JudgeCondition() => player.ActStateControl == null ? (int)EAIState.Idle : base.JudgeCondition();
}

/// <summary>For a character whose story took place before its model was built.</summary>
public sealed class SceneAIFunState() : SceneAIState(EAIState.Fun)
{
    public override bool StartState()
    {
        player.EnqueueCommand(FunMotionCommand.InPlace(player));
        return true;
    }
}
