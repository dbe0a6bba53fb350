using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>
/// The numbers and small settings that the game is tuned by, each a text under a number of its own. Some are read as soon as
/// the table is there, others when somebody asks.
/// </summary>
public static class ConstTable
{
    public const string constInfoPath = "constecont";

    /// <summary>Seconds without a fight before the battle state ends.</summary>
    public static float EnterBattleTime => Own.enterBattleTime;

    /// <summary>A buff that protects.</summary>
    public static int ProtectID => Own.protectedID;

    public static int SelectMonsterMoreLevel => Own.selectMonsterMoreLevel;

    /// <summary>Seconds.</summary>
    public static float QuickPickDelayTime => Own.quickPickDelayTime;

    /// <summary>Frames.</summary>
    public static int PlayerNameUpdatePosDelayFrame => Own.playerNameUpdatePosDelayFrame;

    /// <summary>Seconds.</summary>
    public static ref float GuideDelayShowReturnGuideTime => ref Own.GuideDelayShowReturnGuideTime;

    /// <summary>Whom to show until the player chooses: 1 other players, 3 also those in the wild, 2 nobody.</summary>
    public static ref int DisplayPlayerDefaultOption => ref Own.DisplayPlayerDefaultOption;

    /// <summary>0 shows the followers of others until the player chooses.</summary>
    public static ref int DisplayOthersFollowerDefaultOption => ref Own.DisplayOthersFollowerDefaultOption;
    public static ref int DefaultHighFrameRate => ref Own.DefaultHighFrameRate;
    public static ref int DefaultLowFrameRate => ref Own.DefaultLowFrameRate;
    public static ref int DefaultHighFrameRateLowFPS => ref Own.DefaultHighFrameRateLowFPS;
    public static ref int DefaultLowFrameRateLowFPS => ref Own.DefaultLowFrameRateLowFPS;

    /// <summary>1 begins with the high frame rate.</summary>
    public static ref int DefaultFrameRateMode => ref Own.DefaultFrameRateMode;

    /// <summary>
    /// How many players, pets, drops and monsters are shown, each by display level. A row that the table lacks is null.
    /// </summary>
    public static ref int[]?[] ActorShowCount => ref Own.ActorShowCount;

    public static bool IsShowGuildSystemName
    {
        get
        {
            if (Own.ShowGuildSystemName == -1) Own.ShowGuildSystemName = ConstText.Int(88702) ?? -1;
            return Own.ShowGuildSystemName == 1;
        }
    }

    static ConstValues Own => Shared.Of<ConstValues>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (constInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? obj) => Own.Take<ConstECont_Assemble>(name, obj, static table =>
    {
        Own.contents = table.constEContList.ById(static row => (int)row.id);
        Own.Read();
    });

    /// <summary>A constant as it is written; null when there is none.</summary>
    public static string? GetContentByID(int id) => Own.contents.Find(id) is { } row ? row.content ?? "" : null;

    /// <summary>How near a jump point is near, in metres.</summary>
    public static int GetBossDis()
    {
        if (Own.bossDis == 0) Own.bossDis = ConstText.Int(50956) ?? 0;
        return Own.bossDis;
    }

    public static int GetThinkingID() => ConstText.Int(70701) ?? 200;

    public static int BigMapSize() => ConstText.Int(70851) ?? 60;

    /// <summary>The name of an effect.</summary>
    public static string? GroundEffectFx() => GetContentByID(50702);

    /// <summary>The camera's field of view while the player rides.</summary>
    public static float GetRideCamValue(float fieldView) => Widen(fieldView, 70102);

    /// <summary>The camera's field of view while the player is transformed.</summary>
    public static float GetMorphCamValue(float fieldView) => Widen(fieldView, 70103);

    /// <summary>The honour that a wedding gives a role of this type; 0 for none.</summary>
    public static int InitWeddingHonor(int roleType)
    {
        var honors = GetContentByID(42310).JsonSimpleDecode();
        return honors != null && roleType >= 0 && roleType < honors.Length ? ConstText.ToInt(42310, honors[roleType]) ?? 0 : 0;
    }

    public static Vector3 Get3v3Potision() => Own.Arena.Place; // sic

    public static Vector3 Get3v3Rotision() => Own.Arena.Rotation; // sic

    /// <param name="row">Says by how many hundredths.</param>
    static float Widen(float fieldView, int row) =>
        ConstText.Int(row) is { } more ? (float)(fieldView * (1 + (more / 100.0))) : fieldView;
}
