using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>A glow that runs over a weapon.</summary>
public record struct FowingLightVO // sic
{
    public Color col;
    public float speed;

    /// <summary>How wide the wave is.</summary>
    public float range;
}

/// <inheritdoc cref="FowingLightVO"/>
public static class FowingLightTable // sic
{
    public const string infoPath = "fowinglightecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (infoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Own.Take<FowingLightECont_Assemble>(name, oj,
        static table => Own.fowingLightInfoDict = table.fowingLightEContList.ById(static row => row.id));

    public static FowingLightECont? GetFowingLightByID(int id) => Own.fowingLightInfoDict.Find((uint)id);

    public static Color GetFowingLightColorByID(int id) => GetFowingLightVo(id).col;

    /// <summary>All 0 for an unknown one.</summary>
    public static FowingLightVO GetFowingLightVo(int id) => GetFowingLightByID(id) is not { } row ? default : new FowingLightVO
    {
        col = CellText.Bytes(row.valueR, row.valueG, row.valueB, row.valueA),
        speed = row.speed,
        range = row.wide,
    };

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, FowingLightECont>? fowingLightInfoDict;
    }
}
