using System.Collections.Immutable;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// An image that masks cut off without giving it a copy of its material: what others change in the material is seen here. The
/// material should be no one else's, since it takes over what belongs to the mask.
/// </summary>
public sealed class MaskImage : Image
{
    static readonly ImmutableArray<string> OfMasks =
        ["_Stencil", "_StencilOp", "_StencilComp", "_StencilReadMask", "_StencilWriteMask", "_ColorMask"];

    public override Material? MaterialForRendering
    {
        get
        {
            var masked = base.MaterialForRendering;
            // Without a material it is drawn with everybody's. One that is a mask itself needs the copy to open it.
            if (Material is not { } own || masked == own || Object.Get<Mask>() is { Running: true }) return masked;
            foreach (var name in OfMasks)
            {
                if (masked!.Has(name)) own.SetFloat(name, masked.GetFloat(name));
            }
            return own;
        }
    }
}
