using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The counterpart of <see cref="ScaleDealer"/> for fading in. No fade is defined, so it has no effect.</summary>
public sealed class AlphaDealer
{
    public AlphaDealer(Material[] matArray) { }

    public void StartFadeIn() { }

    public void Update() { }

    public void Reset() { }
}
