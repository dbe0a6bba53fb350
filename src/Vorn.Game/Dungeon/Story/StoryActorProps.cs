using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The weapons, wings and effect of a story actor.</summary>
sealed class StoryActorProps
{
    /// <summary>Seconds for which the props stay where they are after the model has become ready.</summary>
    const float MaxDelayTime = 0.15f;

    /// <summary>Indexed by <see cref="EPropInstanceType"/>: the main and the second weapon.</summary>
    readonly WeaponInstance?[] weaponInsArray = new WeaponInstance?[2];

    WingInstance? wingInstance;
    SceneObject? effectFx;

    /// <summary>The game time at which the model became ready.</summary>
    float delayStartTime;

    public void Show(Actor actor, StoryCreateActorNode node)
    {
        ShowWeapon(actor, EPropInstanceType.MainWeapon, node.mainWeaponName);
        ShowWeapon(actor, EPropInstanceType.SecondWeapon, node.offWeaponName);
        ShowWing(actor, node.wingID);
        delayStartTime = App.Current.Clock.Time;
        if (string.IsNullOrEmpty(node.effectName)) return;
        effectFx = EffectManager.Instance.CreateSkillEffect(node.effectName, importantLevel: 0, delayTime: 0, runTime: -1);
        if (effectFx != null)
        {
            effectFx.Transform.Position = actor.Pos;
            effectFx.Transform.Rotation = actor.Rotation;
        }
    }

    public void Update()
    {
        if (App.Current.Clock.Time - delayStartTime <= MaxDelayTime) return;
        foreach (var weapon in weaponInsArray) weapon?.Update();
        wingInstance?.Update();
    }

    public void Destroy()
    {
        foreach (var weapon in weaponInsArray) weapon?.Destroy();
        Array.Clear(weaponInsArray);
        wingInstance?.Destroy();
        if (effectFx.Exists()) EffectManager.Instance.StopEffect(effectFx);
        wingInstance = null;
        effectFx = null;
    }

    // A node shows its props once per activation, and they are destroyed in between, so each slot is empty here.

    void ShowWeapon(Actor actor, EPropInstanceType slot, string? name)
    {
        if (string.IsNullOrEmpty(name)) return;
        var weapon = weaponInsArray[(int)slot] = new WeaponInstance();
        weapon.Init(slot, actor);
        weapon.ChangeProp(name);
        weapon.Update();
    }

    void ShowWing(Actor actor, int wingID)
    {
        wingInstance = new WingInstance();
        wingInstance.Init(EPropInstanceType.Wing, actor);
        wingInstance.ChangeProp(wingID);
    }
}
