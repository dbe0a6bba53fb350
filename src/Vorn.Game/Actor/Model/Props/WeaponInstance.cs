using Vorn.Engine;

namespace Vorn.Core;

/// <summary>One weapon in one hand. Its object is borrowed from the <see cref="PropResManager"/>.</summary>
public sealed class WeaponInstance : PropInstance
{
    /// <summary>The flowing-light id that means "none", and the wave that it gets.</summary>
    const int NoLightId = -1;

    static readonly FowingLightVO NoLight = new() { range = 1, speed = 0.5f };

    /// <summary>The weapon that was requested last; its object may still be loading.</summary>
    string? currentPropResName;

    /// <summary>The model whose hand the weapon follows.</summary>
    SceneObject? rootGO;

    public override void Init(EPropInstanceType insType, Actor actor)
    {
        this.actor = actor;
        Init(insType, actor.InnerGO);
    }

    public void Init(EPropInstanceType insType, SceneObject? innerGO)
    {
        propInstanceType = insType;
        rootGO = innerGO;
        parentTrans = FindBone(innerGO);
    }

    public override void ResetParent() => ResetGO(actor?.InnerGO);

    public void ResetGO(SceneObject? innerGO)
    {
        if (innerGO != rootGO) Init(propInstanceType, innerGO);
    }

    /// <summary>The new weapon appears in a later frame. An empty name empties the hand.</summary>
    public void ChangeProp(string? resName)
    {
        if (actor is { IsHideModel: true })
        {
            Hide();
            return;
        }
        if (resName == currentPropResName) return;
        RecycleWeapon(currentPropResName);
        currentPropResName = resName;
        if (!string.IsNullOrEmpty(resName)) PropResManager.Instance.RequestProp(new ResRequest(resName, PropLoad));
    }

    public void Hide() => RecycleWeapon(currentPropResName);

    public override void Update()
    {
        if (parentTrans == null || !propGO.Exists()) return;
        propGO.Transform.Position = parentTrans.Position;
        propGO.Transform.Rotation = FormatChangeTool.QuaternionFromMatrix(parentTrans.LocalToWorld);
    }

    public override void Destroy()
    {
        if (propGO != null) DestroyFlowingLight();
        RecycleWeapon(currentPropResName);
        currentPropResName = null;
        rootGO = null;
    }

    public override string? GetResName() => currentPropResName;

    void RecycleWeapon(string? weaponName)
    {
        if (propGO == null) return;
        PropResManager.Instance.RecycleProp(weaponName, propGO);
        currentPropResName = null;
        propGO = null;
    }

    void PropLoad(string id, object? oj)
    {
        var weapon = (SceneObject)oj!;
        // Overlapping changes leave requests behind. Their objects go straight back, and the latest change still takes effect.
        if (id != currentPropResName || rootGO == null || propGO != null)
        {
            PropResManager.Instance.RecycleProp(id, weapon);
            return;
        }
        propGO = weapon;
        if (parentTrans == null) LogMissingBone(rootGO);
        if (actor == null) return;
        weapon.SetLayerRecursively(ActorLayers.Of(actor));
        CreateFlowingLight(actor.ActData.FowingLightId);
    }

    void CreateFlowingLight(int id)
    {
        var skinMats = propGO?.Get<MeshRenderer>()?.Materials ?? [];
        var light = id == NoLightId ? NoLight : FowingLightTable.GetFowingLightVo(id);
        foreach (var material in skinMats)
        {
            material?.SetColor("_WaveColor", light.col);
            material?.SetFloat("_WaveRange", light.range);
            material?.SetFloat("_WaveSpeed", light.speed);
        }
    }

    /// <summary>Clears the wave of the actor's body, not the weapon's.</summary>
    void DestroyFlowingLight()
    {
        if (actor?.ActStateControl is not { } body) return;
        body.SetWaveColor(default);
        body.SetWaveSpeed(1);
        body.SetWaveRange(0.5f);
    }
}
