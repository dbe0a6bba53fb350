using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

/// <summary>One preview slot, driven as a raw image drives it. The entity <see cref="Posed"/> has two cameras.</summary>
sealed class PreviewStage : IDisposable
{
    public static readonly PreviewModelInfo Man = new() { entityID = ModelStage.Man, width = 32, height = 64 };
    public static readonly PreviewModelInfo Posed = Man with { entityID = 2 };

    int slot;

    public PreviewStage()
    {
        Models.Install("actor/config/entity_2", nameof(EntityVO), """
            { "boneName": "man", "partNames": ["man_gold0", "man_b1"], "previewCamArray": [
              { "offsetPos": [0, 1, 3], "dir": [0, 180, 0], "camFOV": 20 },
              { "offsetPos": [0, 2, 6], "dir": [10, 180, 0], "camFOV": 30 }] }
            """);
        Models.Install("actor/animator/atrl_charactor_man", "controller", """
            { "default": "idle", "states": [
              { "name": "idle", "clip": "actor/ani/idle" }, { "name": "awake", "clip": "actor/ani/idle" }] }
            """);
        slot = Manager.GetUseableRenderer();
    }

    public ModelStage Models { get; } = new();

    public PreRenderModelManager Manager => PreRenderModelManager.Instance;

    public bool IsComplete { get; private set; }

    public RenderTexture? Texture { get; private set; }

    public Camera Camera => Models.Game.App.World.Find($"PrerenderCamGO_{slot}")!.Get<Camera>()!;

    /// <summary>The skins of all visible models.</summary>
    public List<SkinnedMeshRenderer> Skins =>
        Models.Pool.ActorRootTrans.Object.GetAll<SkinnedMeshRenderer>().FindAll(static skin => skin.Enabled);

    /// <param name="frames">The default is enough for every load.</param>
    public void Show(PreviewModelInfo info, int frames = 60)
    {
        for (var frame = 0; frame < frames; frame++)
        {
            Texture = Manager.PrerenderActor(slot, info, out var isEnd, isUpdate: frame == 0);
            IsComplete = isEnd;
            Models.Step();
        }
    }

    /// <summary>Frees the slot, lets pending loads finish and destroys the idle models.</summary>
    public void Close()
    {
        Manager.RecycleRenderer(slot);
        slot = -1;
        Models.Settle();
        Models.Pool.ClearWhenSwitchingScene(force: true);
        Models.Step();
    }

    public void Dispose() => Models.Dispose();
}
