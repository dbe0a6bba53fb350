using Vorn.Engine;

// Stubs for the model classes that the core and session code call. Not implemented yet.
namespace Vorn.Core;

public sealed class PreRenderModelManager
{
    public static PreRenderModelManager Instance => Shared.Of<PreRenderModelManager>();

    public int GetUseableRenderer() => -1;

    public void RecycleRenderer(int index) { }

    public void UpdateWeapon(int index) { }

    public RenderTexture? PrerenderActor(int index, PreviewModelInfo info, out bool isEnd, bool isUpdate)
    {
        isEnd = true;
        return null;
    }
}
