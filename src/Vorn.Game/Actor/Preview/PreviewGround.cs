using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The ground plane under a previewed model, and the effect that plays on it.</summary>
sealed class PreviewGround(Vector3 renderActorPos)
{
    EffectLease bgFx;

    /// <summary>Call it every frame: the plane is drawn for one frame only.</summary>
    public void Show(in PreviewModelInfo info, Camera camera)
    {
        if (info.needGround) GroundDrawer.DrawGround(renderActorPos, camera);
        if (info.needGround && info.needGroundFx) CreateBgFxIfNeeded();
        else HideFx();
    }

    public void HideFx()
    {
        bgFx.Stop();
        bgFx = default;
    }

    void CreateBgFxIfNeeded()
    {
        if (bgFx.Object != null || ConstTable.GroundEffectFx() is not { Length: > 0 } bgFxName) return;
        bgFx = EffectManager.Instance.LeaseSkillEffect(bgFxName, 0, 0, -1);
        bgFx.Object?.Transform.Position = renderActorPos;
    }
}
