namespace Vorn.Core;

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
}
