namespace Vorn.Core;

/// <summary>Stand-in: the grey filter, which draws nothing.</summary>
public sealed class GreyEffect : PostEffectBase;
