using System.Numerics;

namespace Vorn.Core;

/// <summary>The camera distance of a model preview.</summary>
public enum EPreviewCamType : byte
{
    Near,
    Far,
}

/// <summary>Describes a model preview in a UI panel. An id of 0 means none.</summary>
public struct PreviewModelInfo
{
    public uint entityID;
    public EPreviewCamType previewCamType;

    /// <summary>The model's rotation in degrees.</summary>
    public float angle;

    /// <summary>Size of the render texture in pixels.</summary>
    public int width, height;

    public int wingID, fantasyID, fowingLightId; // sic
    public bool needShadow, needGround, needGroundFx;
    public int footprintID, medalHonorID, followerHaloID, babyHaloID, dressFlowLightID;
    public int aniType;
    public bool isAniLoop;

    /// <summary>Override the entity's default head and body.</summary>
    public string? headName, bodyName;

    public string? mainWeaponName, secWeaponName;
    public int mountID;

    /// <summary>Offset added to the entity's preview camera position.</summary>
    public Vector3 camerPos; // sic

    /// <summary>Degrees; 0 uses the entity's default.</summary>
    public float camFOV;

    public void Clear() => this = default;

    public void DeepCopy(PreviewModelInfo target) => this = target;
}
