namespace Vorn.Core;

/// <summary>The camera modes. The value is the mode's index in <see cref="CamManager"/>.</summary>
public enum ECamType
{
    Follow,
    Dynamic,
    None,
    Story,
    Static,
    RideFollow,
    MorpFollow, // sic
    StaticConfig,
    Max,
}
