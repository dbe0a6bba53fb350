/*
 * Loads weapon glow rows, indexes them by id and converts them to FowingLightVO. Each conversion
 * builds a new value from the row, so changing a result leaves the table as it was.
 */
using CusProtobuf;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Settings of a glow that scrolls over a weapon.</summary>
public record struct FowingLightVO // sic
{
    /// <summary>
    /// Built from the row's four separate channel cells, valueR to valueA.
    /// </summary>
    public Color col;
    public float speed;

    /// <summary>The width of the wave.</summary>
    public float range;
}

/// <inheritdoc cref="FowingLightVO"/>
public static class FowingLightTable // sic
{
    public const string infoPath = "fowinglightecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (infoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Data.Store<FowingLightECont_Assemble>(name, oj,
        static table => Data.flowingLightInfoDict = table.fowingLightEContList.ById(static row => row.id));

    /// <summary>
    /// Gives the raw row, in which the wave's width is called wide; GetFowingLightVo copies it to
    /// range.
    /// </summary>
    public static FowingLightECont? GetFowingLightByID(int id) => Data.flowingLightInfoDict.Find((uint)id);

    /// <summary>
    /// Builds the whole value and keeps only its colour, so an unknown id gives the default Color
    /// instead of failing.
    /// </summary>
    public static Color GetFowingLightColorByID(int id) => GetFowingLightVo(id).col;

    /// <summary>Returns a default value for an unknown id.</summary>
    public static FowingLightVO GetFowingLightVo(int id) => GetFowingLightByID(id) is not { } row ? default : new FowingLightVO
    {
        col = CellText.ColorFromBytes(row.valueR, row.valueG, row.valueB, row.valueA),
        speed = row.speed,
        range = row.wide,
    };

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, FowingLightECont>? flowingLightInfoDict;
    }
}
