using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A glow that runs over an outfit. Body and head have their own pace.</summary>
public sealed class DressFlowLightVO
{
    /// <summary>What switches the glow on in the materials.</summary>
    public float keyword;
    public string texName = "";
    public Color col;
    public Vector4 tillingHeadVector, tillingBodyVector; // sic
    public float headSpeedX, headSpeedZ, bodySpeedX, bodySpeedZ;
}
