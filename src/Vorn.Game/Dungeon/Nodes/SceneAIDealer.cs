namespace Vorn.Core;

/// <summary>Stand-in: scripted scene characters.</summary>
public abstract class SceneAIDealer : AbstractDupInfoDealer
{
    public abstract int GetAIIdByNodeId(int id);
}
