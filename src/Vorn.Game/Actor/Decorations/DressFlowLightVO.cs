using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Settings of a glow that scrolls over an outfit. Body and head scroll at separate speeds.</summary>
public sealed class DressFlowLightVO
{
    /// <summary>The material value that enables the glow.</summary>
    public float keyword;
    public string texName = "";
    public Color col;
    public Vector4 tillingHeadVector, tillingBodyVector; // sic
    public float headSpeedX, headSpeedZ, bodySpeedX, bodySpeedZ;
}
