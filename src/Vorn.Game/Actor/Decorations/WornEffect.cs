using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// One endless effect that an actor wears in its own shape, chosen by an id. The id outlives the model; the effect does not.
/// </summary>
/// <param name="lookUp">Returns the effect of an id.</param>
sealed class WornEffect(Actor actor, Func<int, BindArtEffectVO> lookUp)
{
    /// <summary>The effect that is bound now.</summary>
    BindArtEffectVO fxVO;

    /// <summary>Below 1 for none.</summary>
    int id = -1;

    ActorStateControl? Model => actor is { IsEntityCreated: true, IsDisguised: false } ? actor.ActStateControl : null;

    public void Change(int newId)
    {
        Stop();
        id = newId;
        Show();
    }

    /// <summary>Binds the effect, unless it is bound already or there is no model yet.</summary>
    public void Show()
    {
        if (id < 1 || !string.IsNullOrEmpty(fxVO.effectName) || Model is not { } model) return;
        fxVO = lookUp(id);
        model.SetFX(fxVO, OnCreated);
    }

    public void Stop()
    {
        Model?.StopFX(fxVO);
        fxVO = default;
    }

    /// <summary>Stops an effect that is no longer wanted by the time it is created.</summary>
    public void OnCreated(string fxName, object? effect)
    {
        var isOutdated = !string.IsNullOrEmpty(fxName) && fxName != fxVO.effectName;
        if (isOutdated || id < 1 || !actor.IsEntityCreated) EffectManager.Instance.StopEffect(effect as SceneObject);
    }
}
