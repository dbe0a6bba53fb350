namespace Vorn.Core;

/// <summary>Stand-in: bloom, which draws nothing.</summary>
public sealed class BloomEffect : PostEffectBase
{
    public static bool LodPass => globalMaximumLOD > 399;
}
