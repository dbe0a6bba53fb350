namespace Vorn.Core;

/// <summary>Which layers of the game are initialised. Each layer depends on the previous one.</summary>
sealed class GameState
{
    /// <summary>The framework's managers are initialised and are updated every frame.</summary>
    public bool IsGameInited { get; set; }

    /// <summary>Scripts and tables have been started.</summary>
    public bool IsAccountInited { get; set; }

    public bool IsRoleInited { get; set; }

    /// <summary>The hot update in progress, or null.</summary>
    public ResServerUpdate? ResServerUpdate { get; set; }

    public void DestroyResServerUpdate()
    {
        ResServerUpdate?.OnDestroy();
        ResServerUpdate = null;
    }
}
