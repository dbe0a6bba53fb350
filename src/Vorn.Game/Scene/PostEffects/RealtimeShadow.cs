using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Stand-in: the real-time shadow, which draws nothing.</summary>
public sealed class RealtimeShadow : Component
{
    public void AdjustSize(float size) { }

    public void ChangeLevel(bool isOnlyPlayer) { }
}
