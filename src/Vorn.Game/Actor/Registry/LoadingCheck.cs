namespace Vorn.Core;

public enum LoadingCheckState
{
    Disabled,
    StartAppending,
    StartListening,
}

/// <summary>The actors whose models the loading screen waits for.</summary>
sealed class LoadingCheck
{
    readonly List<Actor?> actorsToCheckLoading = [];
    LoadingCheckState loadingCheckState;

    public float Progress
    {
        get
        {
            if (loadingCheckState == LoadingCheckState.StartAppending) return 0;
            var ready = 0;
            foreach (var actor in actorsToCheckLoading)
            {
                if (actor is null or { IsEntityCreated: true } or { IsDestroy: true }) ready++;
            }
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
}
