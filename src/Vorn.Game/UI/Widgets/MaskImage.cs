using System.Collections.Immutable;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// A maskable image that renders with its own material instead of a stencil copy, so later material changes stay visible. Do not
/// share the material: the mask's stencil settings are written into it.
/// </summary>
public sealed class MaskImage : Image
{
    static readonly ImmutableArray<string> StencilProperties =
        ["_Stencil", "_StencilOp", "_StencilComp", "_StencilReadMask", "_StencilWriteMask", "_ColorMask"];

    public override Material? MaterialForRendering
    {
        get
        {
            var masked = base.MaterialForRendering;
            // Keep the copy if the image uses the shared default material, or is itself a mask and must write the stencil.
            if (Material is not { } own || masked == own || Object.Get<Mask>() is { Running: true }) return masked;
            foreach (var name in StencilProperties)
            {
                if (masked!.Has(name)) own.SetFloat(name, masked.GetFloat(name));
            }
            return own;
        }
    }
}
