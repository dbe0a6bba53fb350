using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Shows effects of the scene effect table on an actor, such as the one for a level-up.</summary>
public class SceneOnActor(Actor actor)
{
    /// <summary>The records that were handed to the model's effect dealer.</summary>
    readonly List<BindArtEffectVO> fxVOList = [];

    /// <summary>The ids to show on the next model. Forgotten once an effect has played, so that none plays twice.</summary>
    readonly List<int> sceneFxIDList = [];

    /// <summary>Null after <see cref="Destroy"/>.</summary>
    protected Actor? actor { get; private set; } = actor;

    public void Init() { }

    /// <summary>Replaces the effects with those of the positive ids.</summary>
    public void OnChangeSceneFxState(int[]? fxIDs)
    {
        if (actor?.ActData == null) return;
        RemoveSceneFx();
        AddAll(fxIDs ?? []);
    }

    public void AddSceneFx(int id)
    {
        var record = SceneFxTable.GetSceneFxInfoByID(id);
        // Left endless, a level-up would stay in use and play again whenever its actor is shown anew.
        if (SceneFxTable.GetSceneFxEContByID(id) is { duration: > 0 } row) record.lastTime = row.duration;
        AddSceneFx(id, record);
    }

    /// <summary>Without a model, only the id is remembered for <see cref="ShowSceneFxEntityCreate"/>.</summary>
    public void AddSceneFx(int id, BindArtEffectVO record)
    {
        if (!sceneFxIDList.Contains(id)) sceneFxIDList.Add(id);
        // An equal record is not played again: it would be listed once, and one of its two effects never stopped.
        if (fxVOList.Contains(record)) return;
        if (string.IsNullOrEmpty(record.effectName) || actor is not { IsEntityCreated: true }) return;
        if (actor.ActStateControl is { } control) control.SetFX(record, FXCreated);
        else if (actor.actorFXDealer is { } dealer) dealer.SetFX(record, FXCreated);
        else return;
        fxVOList.Add(record);
    }

    public void ShowSceneFxEntityCreate() => AddAll([.. sceneFxIDList]);

    public void RemoveSceneFx()
    {
        StopFx();
        sceneFxIDList.Clear();
    }

    /// <summary>Stops the effects, but keeps the ids that are still waiting to be shown.</summary>
    public void StopFx()
    {
        if (actor is { IsEntityCreated: true })
        {
            foreach (var record in fxVOList)
            {
                if (actor.ActStateControl is { } control) control.StopFX(record);
                else actor.actorFXDealer?.StopFX(record);
            }
        }
        fxVOList.Clear();
    }

    public int GetFxCount() => fxVOList.Count;

    /// <summary>Stops an effect that is no longer wanted by the time it is created.</summary>
    public void FXCreated(string fxName, object? g)
    {
        var isWanted = string.IsNullOrEmpty(fxName)
            ? sceneFxIDList.Count > 0
            : fxVOList.Exists(record => record.effectName == fxName);
        if (!isWanted || actor is { IsEntityCreated: false }) EffectManager.Instance.StopEffect(g as SceneObject);
        sceneFxIDList.Clear();
    }

    public void Destroy()
    {
        RemoveSceneFx();
        actor = null;
    }

    void AddAll(ReadOnlySpan<int> ids)
    {
        foreach (var id in ids)
        {
            if (id > 0) AddSceneFx(id);
        }
    }
}
