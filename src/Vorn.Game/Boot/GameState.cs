namespace Vorn.Core;

/// <summary>How much of the game is up. Each level stands on the one before it.</summary>
sealed class GameState
{
    /// <summary>The managers of the framework; from then on they are stepped.</summary>
    public bool IsGameInited { get; set; }

    /// <summary>Scripts and tables.</summary>
    public bool IsAccountInited { get; set; }

    public bool IsRoleInited { get; set; }

    /// <summary>The hot update while there is one.</summary>
    public ResServerUpdate? ResServerUpdate { get; set; }

    public void DestroyResServerUpdate()
    {
        ResServerUpdate?.OnDestroy();
        ResServerUpdate = null;
    }
}
