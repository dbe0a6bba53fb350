// Stubs for the cut-scene and cross-server classes that other code calls. Not implemented yet.
namespace Vorn.Core;

public sealed class StoryManager
{
    public static StoryManager Instance => Shared.Of<StoryManager>();

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<StoryManager>();
}

public sealed class CrossManager
{
    public static CrossManager Instance => Shared.Of<CrossManager>();

    public void Init() { }
}
