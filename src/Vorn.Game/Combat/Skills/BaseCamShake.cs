namespace Vorn.Core;

/// <summary>Stand-in: shakes no camera.</summary>
public sealed class BaseCamShake
{
    public BaseCamShake(Actor actor, List<CamShakeVO>? camShakeList) { }

    public void RefreshData(Actor actor) { }

    public void Start() { }

    public void OnProcess(float deltaTime, List<int>? skillIDArray) { }

    public void End() { }

    public void Destroy() { }
}
