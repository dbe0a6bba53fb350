/*
 * Provides a shared instance with an empty Init; Destroy makes Shared forget it.
 */
namespace Vorn.Core;

public sealed class WorshipManager
{
    public static WorshipManager Instance => Shared.Of<WorshipManager>();

    public void Init() { }

    public void Destroy() => Shared.Forget<WorshipManager>();
}
