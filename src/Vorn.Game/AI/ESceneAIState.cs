namespace Vorn.Core;

/// <summary>The state of a scripted scene character, such as a gate.</summary>
public enum ESceneAIState
{
    Lock,
    Play,
    Open,
}
