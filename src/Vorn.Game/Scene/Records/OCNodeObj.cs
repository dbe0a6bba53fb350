using System.Numerics;
using Vorn.Engine;

namespace Vorn.Scene;

public enum SceneObjLv
{
    Always,
    High,
    Middle,
    Low,
    Custom,
}

public enum ESceneObjType
{
    StaticObj,
    Effect,
}

public enum EActiveType
{
    None,
    Dis,
    Event,
    Loop,
}

/// <summary>One placed template or effect of a scene.</summary>
public sealed class OCNodeObj
{
    /// <summary>Unique within the scene, from 0 to 4095.</summary>
    public int indexInTree;

    /// <summary>A <see cref="SceneObjLv"/>.</summary>
    public int importantLevel;

    public int lightMapIndex;

    /// <summary>The lightmap slot of each renderer of the object and its descendants, in pre-order.</summary>
    public int[]? childLightmapIndexArray;

    public string ojInSceneName = "", prefabName = ""; // sic
    public ESceneObjType objType;
    public Quaternion rotation;
    public Vector3 scale;

    /// <summary>The object's world position.</summary>
    public Vector3 boundCenter;

    /// <summary>World x and z.</summary>
    public Vector2 boundMin, boundMax;

    /// <summary>Scale in x and y, offset in z and w.</summary>
    public Vector4 lightMapOffset;

    public Vector4[]? childLightMapOffsetArray;
    public SceneDynamicObj? sceneDynamicObj;

    /// <summary>Returns the <see cref="SceneObjLv"/> of the layer with this bit number in <see cref="Layers"/>.</summary>
    public static int ChangeLayerIDToImportance(int id) => (int)((id is >= 0 and < 32 ? (Layers)(1 << id) : Layers.None) switch
    {
        Layers.Always => SceneObjLv.Always,
        Layers.High => SceneObjLv.High,
        Layers.Middle => SceneObjLv.Middle,
        Layers.Low => SceneObjLv.Low,
        _ => SceneObjLv.Custom,
    });
}

/// <summary>Stored only; the client ignores it.</summary>
public sealed class SceneDynamicObj
{
    public EActiveType activeType;
    public float[]? floatArray;
    public string[]? commandArray;
}
