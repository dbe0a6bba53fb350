using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Stand-in: a model's hit flash, death tint and colour wave.</summary>
public sealed class ActorRimColor
{
    public void AdjustData(Actor act) { }

    public void Update() { }

    public void End() { }

    public void OnDestroy() { }

    public void SetRimColor(Color startColor, Color targetColor, float time) { }

    public void SetTintColor() { }

    public void ResetColor() { }

    public void SetWaveColor(Color col) { }

    public void SetWavRange(float range) { }

    public void SetWavSpeed(float speed) { }
}
