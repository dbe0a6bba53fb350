namespace Vorn.Core;

/// <summary>The effect of a player's medal.</summary>
public sealed class MedalHonorOnActor(Actor actor)
{
    readonly WornEffect effect = new(actor, MedalHonorTable.GetMedalFxInfoByID);

    public void Init() { }

    public void ShowMedalHonorOnEntityCreate() => effect.Show();

    public void OnChangeMedalHonorState() => effect.Change(actor.ActData.MedalHonorId);

    /// <summary>The effect comes back with the next model.</summary>
    public void StopFx() => effect.Stop();

    public void FXCreated(string fxName, object? g) => effect.OnCreated(fxName, g);

    public void Destroy() => effect.Change(-1);
}
