namespace Vorn.Core;

/// <summary>Drives a scripted character of a map: it idles until its play node is activated.</summary>
public sealed class SceneAIAgent : AIAgent
{
    readonly SceneAIMachine fAiMachine = new();

    public SceneAIAgent(Actor actor)
    {
        fAiMachine.Init(actor);
        SetActive(true);
    }

    public override void OnProcess() => fAiMachine.Update();

    public void SetActive(bool active) => fAiMachine.SetActive(active);

    public void PlaySceneAI(ESceneAIState state) => fAiMachine.PlaySceneAI(state);

    public void RePlay() => fAiMachine.RePlay();
}

public sealed class SceneAIMachine : BaseAIMachine
{
    public override void SetData() =>
        sharedData.sceneAIState = DupDataManager.Instance.GetSceneAIState(sharedData.player.ActData.TypeID);

    public override void InitState() => SetStates(new SceneAIIdleState(), new SceneAIStoryState(), new SceneAIFunState());

    public override void Update() => Step();

    public void PlaySceneAI(ESceneAIState state) => sharedData.sceneAIState = state;

    /// <summary>Starts the current state's motion again, for a rebuilt model.</summary>
    public void RePlay() => allStates[currentState]!.StartState();
}
