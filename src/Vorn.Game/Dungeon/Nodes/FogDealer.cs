using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Replaces the scene's background colour with that of the map's first fog node.</summary>
public sealed class FogDealer : AbstractDupInfoDealer
{
    FogSettingVO[]? fogVOArray;

    public override void Init(CopyVOData copyVOData) => fogVOArray = copyVOData.fogSettingVOArray;

    public override void Prepare()
    {
        if (fogVOArray is [var fog, ..]) SceneResManager.Instance.SetFogColor(new Color(fog.r, fog.g, fog.b, fog.a));
    }

    public override ETriggerType GetNodeTypeByID(int id) =>
        FirstNode(fogVOArray, id, static fog => fog.id) is null ? ETriggerType.None : ETriggerType.FogSetting;
}
