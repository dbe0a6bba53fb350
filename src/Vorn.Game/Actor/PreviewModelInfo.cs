using System.Numerics;

namespace Vorn.Core;

/// <summary>From where an entity is looked at in a preview.</summary>
public enum EPreviewCamType
{
    Near,
    Far,
}

/// <summary>An entity as a panel shows it. Ids are 0 for none.</summary>
public struct PreviewModelInfo
{
    public uint entityID;
    public EPreviewCamType previewCamType;

    /// <summary>Degrees that it is turned.</summary>
    public float angle;

    /// <summary>Of the picture, in pixels.</summary>
    public int width, height;

    public int wingID, fantasyID, fowingLightId; // sic
    public bool needShadow, needGround, needGroundFx;
    public int footprintID, medalHonorID, followerHaloID, babyHaloID, dressFlowLightID;
    public int aniType;
    public bool isAniLoop;

    /// <summary>Parts instead of the entity's own.</summary>
    public string? headName, bodyName;

    public string? mainWeaponName, secWeaponName;
    public int mountID;

    /// <summary>Added to where the entity's camera stands.</summary>
    public Vector3 camerPos; // sic

    /// <summary>Degrees; 0 for the entity's own.</summary>
    public float camFOV;

    public void Clear() => this = default;
}
