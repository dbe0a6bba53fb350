namespace Vorn.Core;

/// <summary>Stand-in: nodes that start scripted scene characters.</summary>
public abstract class PlaySceneAIDealer : AbstractDupInfoDealer
{
    public abstract ESceneAIState GetSceneAIState(int id);
}
