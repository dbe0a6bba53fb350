using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>What a raw image shows.</summary>
public enum ERawImageType
{
    SmallMap,

    /// <summary>Who speaks in a dialogue: the player or somebody else.</summary>
    NPCDialog,

    /// <summary>The player in a window.</summary>
    WindowsModel,

    Entity,
    BigMap,

    /// <summary>An entity that wears what some items look like.</summary>
    Common,
}

/// <summary>
/// The numbers with which scripts say what a raw image shows. The first three are width, height and the kind; what the others
/// mean depends on that. Those that are left out at the end are 0.
/// </summary>
readonly struct RawImageProps(int[]? props)
{
    /// <summary>The sides of a picture that is made for a window; smaller ones can't be drawn into.</summary>
    const int LeastSide = 8;

    // Where a group of numbers begins that all kinds of models have in the same order.
    const int LooksOfModel = 5, LooksOfCommon = 11, MotionOfModel = 9, MotionOfCommon = 16;

    public int Width => this[0];

    public int Height => this[1];

    public ERawImageType? Kind =>
        props is { Length: > 2 } && Enum.IsDefined((ERawImageType)props[2]) ? (ERawImageType)props[2] : null;

    public bool IsMap => Kind is ERawImageType.SmallMap or ERawImageType.BigMap;

    int this[int index] => index < props?.Length ? props[index] : 0;

    /// <summary>The model that they describe; none when the player is to be shown and isn't there.</summary>
    public PreviewModelInfo? Describe(Actor? player) => Kind switch
    {
        ERawImageType.NPCDialog when this[3] == 0 => DescribePlayer(player, EPreviewCamType.Near),
        ERawImageType.NPCDialog => DescribeEntity() with { previewCamType = (EPreviewCamType)this[4] },
        ERawImageType.WindowsModel => DescribePlayer(player, EPreviewCamType.Far) is { } info
            ? Enlarge(info with { angle = Hundredths(3) })
            : null,
        ERawImageType.Entity => DescribeEntity() with { previewCamType = EPreviewCamType.Far, angle = Hundredths(4) },
        ERawImageType.Common => Enlarge(DescribeDressed(player)),
        _ => null,
    };

    static PreviewModelInfo Enlarge(PreviewModelInfo info) =>
        info with { width = Math.Max(info.width, LeastSide), height = Math.Max(info.height, LeastSide) };

    static string? SecondWeaponOf(int item, Actor? player)
    {
        if (item == 0 || player == null) return "";
        var model = ItemTable.GetModel2(item);
        return string.IsNullOrEmpty(model) ? player.GetAllWeaponsNames[1] : model;
    }

    PreviewModelInfo? DescribePlayer(Actor? player, EPreviewCamType camera)
    {
        if (player == null) return null;
        return DescribeModel(LooksOfModel, MotionOfModel) with
        {
            previewCamType = camera,
            needShadow = true,
            entityID = player.EntityID,
            headName = player.ActData.headName,
            bodyName = player.ActData.bodyName,
            mainWeaponName = player.GetAllWeaponsNames[0],
            secWeaponName = player.GetAllWeaponsNames[1],
            wingID = player.WingID,
        };
    }

    PreviewModelInfo DescribeEntity() =>
        DescribeModel(LooksOfModel, MotionOfModel) with { entityID = (uint)this[3], needShadow = true };

    PreviewModelInfo DescribeDressed(Actor? player) => DescribeModel(LooksOfCommon, MotionOfCommon) with
    {
        angle = Hundredths(3),
        previewCamType = (EPreviewCamType)this[4],
        needShadow = this[4] == 1,
        entityID = (uint)this[5],
        headName = ItemTable.GetModel(this[6]),
        bodyName = ItemTable.GetModel(this[7]),
        mainWeaponName = ItemTable.GetModel(this[8]),
        secWeaponName = SecondWeaponOf(this[8], player),
        wingID = this[10],
        footprintID = this[15],
    };

    PreviewModelInfo DescribeModel(int looks, int motion) => new()
    {
        width = Width,
        height = Height,
        fowingLightId = this[looks],
        fantasyID = this[looks + 1],
        aniType = this[motion],
        isAniLoop = this[motion + 1] == 1,
        mountID = this[motion + 2],
        camerPos = new Vector3(this[motion + 6], this[motion + 5], this[motion + 3]),
        camFOV = this[motion + 4],
        medalHonorID = this[motion + 7],
        followerHaloID = this[motion + 8],
        babyHaloID = this[motion + 9],
        dressFlowLightID = this[motion + 10],
    };

    float Hundredths(int index) => this[index] / 100f;
}
