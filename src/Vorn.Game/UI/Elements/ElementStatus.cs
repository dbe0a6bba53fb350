namespace Vorn.UI;

/// <summary>Lifecycle state of an element.</summary>
public enum ElementStatus
{
    Destoryed, // sic

    /// <summary>Pooled with its panel until the panel is reused.</summary>
    Recycled,

    /// <summary>The element's description has not been read yet.</summary>
    Created,

    /// <summary>Waiting for the panel to start the enter tweens.</summary>
    ResLoading,

    /// <summary>Becomes ready on the next update.</summary>
    ResLoaded,
    TweenEnter,
    Normal,
    TweenPlaying,
    TweenExit,
}
