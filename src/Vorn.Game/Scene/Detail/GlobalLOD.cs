using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Turns the player's display level into the level of detail of shaders and post effects.</summary>
public static class GlobalLOD
{
    /// <summary>The display level, from 1 to 5.</summary>
    public static ref int GlobalMaximumLODLevel => ref Shared.Of<Values>().Level;

    public static ref int GlobalMaximumLOD => ref Shared.Of<Values>().Detail;

    public static void ChangeLODLevel(int lodLv)
    {
        GlobalMaximumLODLevel = lodLv;
        GlobalMaximumLOD = lodLv * RenderPipeline.LowestDetail;
        App.Current.RenderPipeline.MaximumDetail = GlobalMaximumLOD;
        PostEffectBase.globalMaximumLOD = GlobalMaximumLOD;
        CamManager.Instance.UpdateLod();
    }

    public static void ReduceLod()
    {
        if (GlobalMaximumLODLevel > 1) ChangeLODLevel(GlobalMaximumLODLevel - 1);
    }

    sealed class Values
    {
        public int Level, Detail;
    }
}
