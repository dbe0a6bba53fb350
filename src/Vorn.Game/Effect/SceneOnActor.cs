namespace Vorn.Core;

/// <summary>Stand-in: the scene effects that run on an actor.</summary>
public class SceneOnActor
{
    public SceneOnActor(Actor actor) { }

    public void Init() { }

    public void ShowSceneFxEntityCreate() { }

    public void OnChangeSceneFxState(int[]? fxIDs) { }

    public int GetFxCount() => 0;

    public void StopFx() { }

    public void Destroy() { }
}
