using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Picks up the local player's drops near a pet, and flies an effect from each drop to the pet.</summary>
public sealed class PetPickState : BaseAIState
{
    const string fxName = "fx_autopickup";

    /// <summary>In seconds.</summary>
    const float pickDeltaTime = 0.2f, FxRunTime = 1.5f;

    /// <summary>In metres: how far above the pet the effects aim, and how near they must come.</summary>
    const float offsetHeight = 1, ArrivalDistance = 0.3f;

    /// <summary>The fraction of its remaining way that an effect covers per second.</summary>
    const float FxRate = 10;

    readonly List<EffectLease> fxList = [];
    Actor? followActor;
    float lastPickTime;

    static Clock Clock => App.Current.Clock;

    public void Init(Actor pet, Actor? owner)
    {
        player = pet;
        followActor = owner;
    }

    public override void DoInState()
    {
        if (followActor is { IsDead: false, IsUnderPlayControl: true }) TryPick();
        var goal = player.Pos + (Vector3.UnitY * offsetHeight);
        for (var i = fxList.Count - 1; i >= 0; i--)
        {
            if (fxList[i].Object?.Transform is { } effect)
            {
                effect.Position = Vector3.Lerp(effect.Position, goal, Math.Min(Clock.Delta * FxRate, 1));
                if (Vector3.Distance(effect.Position, goal) >= ArrivalDistance) continue;
            }
            fxList[i].Stop();
            fxList.RemoveAt(i);
        }
    }

    public void TryPick()
    {
        if (Clock.Time - lastPickTime < pickDeltaTime) return;
        if (FindNearestItemToPick() is not { ActStateControl: ItemStateControl control } drop) return;
        if (control.TryPick(isPetPick: true, ignoreDis: true)) ShowPickFx(drop.Pos);
        lastPickTime = Clock.Time;
    }

    public void ShowPickFx(Vector3 position)
    {
        var effect = EffectManager.Instance.LeaseSkillEffect(fxName, EffectManager.OthersLevel, 0, FxRunTime);
        effect.Object?.Transform.Position = position;
        fxList.Add(effect);
    }

    public void OnDestroy()
    {
        foreach (var effect in fxList) effect.Stop();
        fxList.Clear();
    }
}
