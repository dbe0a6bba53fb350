using System.Numerics;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A weapon's model, and the effects that belong on it.</summary>
public sealed class PropAsset : Asset
{
    public PrefabAndDependRes prefabAndDependRes = new();
    public StateWithFX[]? stateWithFXArray;
}

public sealed class StateWithFX
{
    public int state;
    public FXWithOffsetAndAngle[]? fxArray;
}

public sealed class FXWithOffsetAndAngle
{
    public string fxname = "", parentBoneName = "";
    public Vector3 offset, relateRotate;
}
