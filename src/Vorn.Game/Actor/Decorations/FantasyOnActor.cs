namespace Vorn.Core;

/// <summary>The ornament that floats around a player.</summary>
public sealed class FantasyOnActor(Actor actor)
{
    readonly WornEffect effect = new(actor, FantasyTable.GetFantasyFxInfoByID);

    public void Init() { }

    public void ShowFantasyOnEntityCreate() => effect.Show();

    public void OnChangeFantasyState() => effect.Change(actor.ActData.FantasyId);

    /// <summary>The effect comes back with the next model.</summary>
    public void StopFx() => effect.Stop();

    public void FXCreated(string fxName, object? g) => effect.OnCreated(fxName, g);

    public void Destroy() => effect.Change(-1);
}
