namespace Vorn.UI;

/// <summary>Where an element stands in its life.</summary>
public enum ElementStatus
{
    Destoryed, // sic

    /// <summary>Put away with its panel, until somebody uses that again.</summary>
    Recycled,

    /// <summary>Its description wasn't read yet.</summary>
    Created,

    /// <summary>Waits for the panel's first move.</summary>
    ResLoading,

    /// <summary>The next frame makes it ready.</summary>
    ResLoaded,
    TweenEnter,
    Normal,
    TweenPlaying,
    TweenExit,
}
