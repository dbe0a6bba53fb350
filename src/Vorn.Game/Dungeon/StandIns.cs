// Stubs for the cut-scene and cross-server classes that other code calls. Not implemented yet.
namespace Vorn.Core;

public sealed class StoryManager
{
    public static StoryManager Instance => Shared.Of<StoryManager>();

    public CusProtobuf.WeddingEle? StoryActorInfo { get; set; }

    public void Init() { }

    public void Update() { }

    public void Reset() { }

    public void Destroy() => Shared.Forget<StoryManager>();
}
