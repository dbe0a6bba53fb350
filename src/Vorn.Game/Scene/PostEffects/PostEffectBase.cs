using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Stand-in: the base of the cameras' post effects.</summary>
public abstract class PostEffectBase : Component
{
    public static ref int globalMaximumLOD => ref Shared.Of<Detail>().Maximum;

    sealed class Detail
    {
        public int Maximum;
    }
}
