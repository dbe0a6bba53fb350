using System.Numerics;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The kind of content that a <see cref="RawImageView"/> displays.</summary>
public enum ERawImageType
{
    SmallMap,

    /// <summary>The speaker in a dialogue: the player or an NPC.</summary>
    NPCDialog,

    /// <summary>The player's model in a window.</summary>
    WindowsModel,

    Entity,
    BigMap,

    /// <summary>An entity wearing the models of given items.</summary>
    Common,
}

/// <summary>
/// Decodes the int array that scripts use to set a raw image's content. The first three values are width, height and kind; the
/// rest depend on the kind. Missing trailing values read as 0.
/// </summary>
readonly struct RawImageProps(int[]? props)
{
    /// <summary>Minimum preview width and height in pixels; smaller textures cannot be rendered to.</summary>
    const int MinSize = 8;

    // Start indices of the appearance and animation value groups, which have the same layout for every model kind.
    const int ModelAppearanceIndex = 5, CommonAppearanceIndex = 11, ModelMotionIndex = 9, CommonMotionIndex = 16;

    public int Width => this[0];

    public int Height => this[1];

    public ERawImageType? Kind =>
        props is { Length: > 2 } && Enum.IsDefined((ERawImageType)props[2]) ? (ERawImageType)props[2] : null;

    public bool IsMap => Kind is ERawImageType.SmallMap or ERawImageType.BigMap;

    int this[int index] => index < props?.Length ? props[index] : 0;

    /// <summary>Returns the preview settings, or null if the kind is not a model or needs a player that is missing.</summary>
    public PreviewModelInfo? Describe(Actor? player) => Kind switch
    {
        ERawImageType.NPCDialog when this[3] == 0 => DescribePlayer(player, EPreviewCamType.Near),
        ERawImageType.NPCDialog => DescribeEntity() with { previewCamType = (EPreviewCamType)this[4] },
        ERawImageType.WindowsModel => DescribePlayer(player, EPreviewCamType.Far) is { } info
            ? ClampToMinSize(info with { angle = Hundredths(3) })
            : null,
        ERawImageType.Entity => DescribeEntity() with { previewCamType = EPreviewCamType.Far, angle = Hundredths(4) },
        ERawImageType.Common => ClampToMinSize(DescribeEquipped(player)),
        _ => null,
    };

    static PreviewModelInfo ClampToMinSize(PreviewModelInfo info) =>
        info with { width = Math.Max(info.width, MinSize), height = Math.Max(info.height, MinSize) };

    static string? SecondWeaponOf(int item, Actor? player)
    {
        if (item == 0 || player == null) return "";
        var model = ItemTable.GetModel2(item);
        return string.IsNullOrEmpty(model) ? player.GetAllWeaponsNames[1] : model;
    }

    PreviewModelInfo? DescribePlayer(Actor? player, EPreviewCamType camera)
    {
        if (player == null) return null;
        return DescribeModel(ModelAppearanceIndex, ModelMotionIndex) with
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
        DescribeModel(ModelAppearanceIndex, ModelMotionIndex) with { entityID = (uint)this[3], needShadow = true };

    PreviewModelInfo DescribeEquipped(Actor? player) => DescribeModel(CommonAppearanceIndex, CommonMotionIndex) with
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

    PreviewModelInfo DescribeModel(int appearance, int motion) => new()
    {
        width = Width,
        height = Height,
        fowingLightId = this[appearance],
        fantasyID = this[appearance + 1],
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
