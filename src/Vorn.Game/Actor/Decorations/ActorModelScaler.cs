namespace Vorn.Core;

/// <summary>Stand-in: a model's scale, and its shake when hit.</summary>
public sealed class ActorModelScaler
{
    public void AdjustData(Actor act) { }

    public void Update() { }

    public void End() { }

    public void OnDestroy() { }

    public void StartShakeMove() { }
}
