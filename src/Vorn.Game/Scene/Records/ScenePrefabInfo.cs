using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Scene;

/// <summary>The templates that a scene uses with their dependencies, and the scene's map.</summary>
public sealed class ScenePrefabInfo : Asset
{
    public PrefabAndDependRes[]? PrefabAndDependResArray;
    public MapVO mapVO;
}

/// <summary>The two triangle meshes that the small and the big map draw, and the map cameras' settings.</summary>
public struct MapVO
{
    public Vector3[]? walkableMeshPointArray;
    public int[]? walkablePointIndex;
    public Vector3[]? notWalkableMeshPointArray;
    public int[]? notWalkablePointIndex;
    public float mapCamFarClipPlane, mapCamSize;
    public Vector3 mapCamPos, mapCamRotation;
}
