using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The objects that colour, shake and decorate one model. They share the lifetime of its state control.</summary>
sealed class ModelDrivers
{
    /// <summary>Seconds.</summary>
    const float HitFlashTime = 0.3f;

    /// <summary>The values of the monster table's hit effect column.</summary>
    const uint ShowsEffect = 1, ShowsFlash = 2, ShowsBoth = 3;

    public ActorRimColor actorRimColor { get; } = new();
    public ActorFlowLight actorFlowLight { get; } = new();
    public ActorModelScaler modelScaler { get; } = new();
    public ActorFXDealer actorFXDealer { get; } = new();

    public void Bind(Actor actor)
    {
        actorRimColor.AdjustData(actor);
        actorFlowLight.AdjustData(actor);
        modelScaler.AdjustData(actor);
        actorFXDealer.AdjustData(actor);
    }

    public void Update()
    {
        actorRimColor.Update();
        actorFlowLight.Update();
        modelScaler.Update();
    }

    /// <summary>Shows the hit's effect, a white flash or both, as the monster's table row specifies.</summary>
    public void ShowMonsterHit(int monsterID, in BindArtEffectVO effect)
    {
        var look = MonsterTable.GetMonsEContByID(monsterID)?.HitEffect;
        if (look is ShowsEffect or ShowsBoth) actorFXDealer.SetFX(effect, null);
        if (look is ShowsFlash or ShowsBoth) actorRimColor.SetRimColor(Color.White, Color.Black, HitFlashTime);
    }

    public void Unbind()
    {
        actorRimColor.End();
        actorFlowLight.End();
        actorFXDealer.End();
        modelScaler.End();
    }

    public void Destroy()
    {
        actorFXDealer.OnDestroy();
        actorRimColor.OnDestroy();
        actorFlowLight.OnDestroy();
        modelScaler.OnDestroy();
    }
}
