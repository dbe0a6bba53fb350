using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Main screen icons and the slots that they can occupy.</summary>
public static class MainIconTable
{
    /// <summary>A slot's id divided by this value gives its screen area.</summary>
    internal const uint AreaStep = 100;

    /// <summary>The ids of features that have an icon, in file order.</summary>
    public static IEnumerable<uint> funcIdList => Data.funcIdList;

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? cb) =>
        Data.Load(cb, ("mainiconecont", OnMainIconLoaded), ("mainposecont", OnMainPosLoaded));

    public static MainIconECont? GetMainIconECont(uint id) => Data.mainIconEContDict.Find(id);

    /// <summary>Positions are in screen pixels, relative to the area's anchor.</summary>
    public static MainPosECont? GetMainPosECont(uint id) => Data.mainPosEContDict.Find(id);

    /// <summary>The number of slots in an area.</summary>
    public static int GetPosTypeCount(uint posType) => Data.posInfoCountDict.GetValueOrDefault(posType);

    static void OnMainIconLoaded(string name, object? content) =>
        Data.Store<MainIconECont_Assemble>(name, content, static table =>
        {
            Data.funcIdList = table.mainIconEContList.ConvertAll(static row => row.id);
            Data.mainIconEContDict = table.mainIconEContList.LastById(static row => row.id);
        }, "mainiconecont为空");

    static void OnMainPosLoaded(string name, object? content) => Data.Store<MainPosECont_Assemble>(name, content, static table =>
    {
        table.mainPosEContList.ForEach(Scale);
        Data.mainPosEContDict = table.mainPosEContList.LastById(static row => row.id);
        Data.posInfoCountDict = table.mainPosEContList.CountBy(static row => row.id / AreaStep).ToDictionary();
    }, "mainposecont为空");

    /// <summary>Converts the file's reference-resolution pixels to screen pixels.</summary>
    static void Scale(MainPosECont row)
    {
        var factor = UIRoot.ScaleFactorBaseOn720;
        row.showPosX *= factor;
        row.showPosY *= factor;
        row.hidePosX *= factor;
        row.hidePosY *= factor;
    }

    sealed class Rows : TableRows
    {
        public List<uint> funcIdList = [];
        public OrderedDictionary<uint, MainIconECont>? mainIconEContDict;
        public OrderedDictionary<uint, MainPosECont>? mainPosEContDict;
        public Dictionary<uint, int> posInfoCountDict = [];
    }
}
