/*
 * Computes loading progress over a list of actors that goes through one cycle: Start opens the
 * list, Append fills it, FinishAppending lets Progress count it, and Stop empties it and allows a
 * new Start.
 */
namespace Vorn.Core;

public enum LoadingCheckState
{
    Disabled,
    StartAppending,
    StartListening,
}

/// <summary>The actors whose models the loading screen waits for. It does not wait for a model that has failed.</summary>
sealed class LoadingCheck
{
    readonly List<Actor?> actorsToCheckLoading = [];
    LoadingCheckState loadingCheckState;

    public float Progress
    {
        get
        {
            // The list can still grow, so a share counted now could reach 1 too early.
            if (loadingCheckState == LoadingCheckState.StartAppending) return 0;
            var ready = 0;
            foreach (var actor in actorsToCheckLoading)
            {
                if (!IsLoading(actor)) ready++;
            }
            // An empty list gives 0 == 0 and so 1, which avoids dividing by zero; 3 ready of 4
            // gives 0.75.
            return ready == actorsToCheckLoading.Count ? 1 : (float)ready / actorsToCheckLoading.Count;
        }
    }

    public void Start()
    {
        if (loadingCheckState == LoadingCheckState.Disabled) loadingCheckState = LoadingCheckState.StartAppending;
    }

    public bool Append(Actor? actor)
    {
        if (loadingCheckState != LoadingCheckState.StartAppending) return false;
        if (!actorsToCheckLoading.Contains(actor)) actorsToCheckLoading.Add(actor);
        return true;
    }

    public void FinishAppending()
    {
        if (loadingCheckState == LoadingCheckState.StartAppending) loadingCheckState = LoadingCheckState.StartListening;
    }

    public void Stop()
    {
        loadingCheckState = LoadingCheckState.Disabled;
        actorsToCheckLoading.Clear();
    }

    /// <summary>
    /// An actor without a creater is still waited for; a null entry counts as ready.
    /// </summary>
    static bool IsLoading(Actor? actor) =>
        actor is { IsEntityCreated: false, IsDestroy: false, EntityCreater: null or { HasFailed: false } };
}
