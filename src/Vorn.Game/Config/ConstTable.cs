using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>
/// Tuning constants, each stored as text under an id. Some are parsed as soon as the table has loaded, the others on
/// demand.
/// </summary>
public static class ConstTable
{
    public const string constInfoPath = "constecont";

    /// <summary>Seconds without a fight before the battle state ends.</summary>
    public static float EnterBattleTime => Data.enterBattleTime;

    /// <summary>The id of the protection buff.</summary>
    public static int ProtectID => Data.protectedID;

    public static int SelectMonsterMoreLevel => Data.selectMonsterMoreLevel;

    /// <summary>Seconds.</summary>
    public static float QuickPickDelayTime => Data.quickPickDelayTime;

    /// <summary>Frames.</summary>
    public static int PlayerNameUpdatePosDelayFrame => Data.playerNameUpdatePosDelayFrame;

    /// <summary>Seconds.</summary>
    public static ref float GuideDelayShowReturnGuideTime => ref Data.GuideDelayShowReturnGuideTime;

    /// <summary>Default for showing other players: 1 show, 3 also show those in the wild, 2 hide all.</summary>
    public static ref int DisplayPlayerDefaultOption => ref Data.DisplayPlayerDefaultOption;

    /// <summary>0 shows other players' followers by default.</summary>
    public static ref int DisplayOthersFollowerDefaultOption => ref Data.DisplayOthersFollowerDefaultOption;
    public static ref int DefaultHighFrameRate => ref Data.DefaultHighFrameRate;
    public static ref int DefaultLowFrameRate => ref Data.DefaultLowFrameRate;
    public static ref int DefaultHighFrameRateLowFPS => ref Data.DefaultHighFrameRateLowFPS;
    public static ref int DefaultLowFrameRateLowFPS => ref Data.DefaultLowFrameRateLowFPS;

    /// <summary>1 selects the high frame rate by default.</summary>
    public static ref int DefaultFrameRateMode => ref Data.DefaultFrameRateMode;

    /// <summary>
    /// Maximum visible players, pets, drops and monsters, indexed by [kind][display level]. Missing rows are null.
    /// </summary>
    public static ref int[]?[] ActorShowCount => ref Data.ActorShowCount;

    public static bool IsShowGuildSystemName
    {
        get
        {
            if (Data.ShowGuildSystemName == -1) Data.ShowGuildSystemName = ConstText.Int(88702) ?? -1;
            return Data.ShowGuildSystemName == 1;
        }
    }

    static ConstValues Data => Shared.Of<ConstValues>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (constInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? obj) => Data.Store<ConstECont_Assemble>(name, obj, static table =>
    {
        Data.contents = table.constEContList.ById(static row => (int)row.id);
        Data.Read();
    });

    /// <summary>The raw text of a constant; null if it does not exist.</summary>
    public static string? GetContentByID(int id) => Data.contents.Find(id) is { } row ? row.content ?? "" : null;

    /// <summary>The distance in metres within which a jump point counts as near.</summary>
    public static int GetBossDis()
    {
        if (Data.bossDis == 0) Data.bossDis = ConstText.Int(50956) ?? 0;
        return Data.bossDis;
    }

    public static int GetThinkingID() => ConstText.Int(70701) ?? 200;

    public static int BigMapSize() => ConstText.Int(70851) ?? 60;

    /// <summary>The name of the ground effect.</summary>
    public static string? GroundEffectFx() => GetContentByID(50702);

    /// <summary>The camera's field of view while the player rides.</summary>
    public static float GetRideCamValue(float fieldView) => Widen(fieldView, 70102);

    /// <summary>The camera's field of view while the player is transformed.</summary>
    public static float GetMorphCamValue(float fieldView) => Widen(fieldView, 70103);

    /// <summary>The honour id that a wedding grants to this role type; 0 for none.</summary>
    public static int InitWeddingHonor(int roleType)
    {
        const int HonorsRow = 42310;
        var honors = GetContentByID(HonorsRow).JsonSimpleDecode();
        if (honors == null || roleType < 0 || roleType >= honors.Length) return 0;
        return ConstText.ToInt(HonorsRow, honors[roleType]) ?? 0;
    }

    public static Vector3 Get3v3Potision() => Data.Arena.Position; // sic

    public static Vector3 Get3v3Rotision() => Data.Arena.Rotation; // sic

    /// <param name="row">The id of the constant that holds the increase in percent.</param>
    static float Widen(float fieldView, int row) =>
        ConstText.Int(row) is { } percent ? (float)(fieldView * (1 + (percent / 100.0))) : fieldView;
}
