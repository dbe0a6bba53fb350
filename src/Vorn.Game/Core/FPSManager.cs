/*
 * Reports a constant 60 frames per second without measuring; only Destroy affects shared state.
 */
namespace Vorn.Core;

public sealed class FPSManager
{
    public static FPSManager Instance => Shared.Of<FPSManager>();

    public float CurFPS => 60;

    public void Init() { }

    public void Update() { }

    public void Destroy() => Shared.Forget<FPSManager>();
}
