using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>The icons on the main screen, and the places that they can take.</summary>
public static class MainIconTable
{
    /// <summary>How far the numbers of two areas of the screen are apart.</summary>
    const uint AreaStep = 100;

    /// <summary>The functions that have an icon, in the order of the file.</summary>
    public static IEnumerable<uint> funcIdList => Own.funcIdList;

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? cb) =>
        Own.Load(cb, ("mainiconecont", OnMainIconLoaded), ("mainposecont", OnMainPosLoaded));

    public static MainIconECont? GetMainIconECont(uint id) => Own.mainIconEContDict.Find(id);

    /// <summary>In pixels of the screen, counted from the anchor of the area.</summary>
    public static MainPosECont? GetMainPosECont(uint id) => Own.mainPosEContDict.Find(id);

    /// <summary>How many places an area has.</summary>
    public static int GetPosTypeCount(uint posType) => Own.posInfoCountDict.GetValueOrDefault(posType);

    static void OnMainIconLoaded(string name, object? content) => Own.Take<MainIconECont_Assemble>(name, content, static table =>
    {
        Own.funcIdList = table.mainIconEContList.ConvertAll(static row => row.id);
        Own.mainIconEContDict = table.mainIconEContList.LastById(static row => row.id);
    }, "mainiconecont为空");

    static void OnMainPosLoaded(string name, object? content) => Own.Take<MainPosECont_Assemble>(name, content, static table =>
    {
        table.mainPosEContList.ForEach(Scale);
        Own.mainPosEContDict = table.mainPosEContList.LastById(static row => row.id);
        Own.posInfoCountDict = table.mainPosEContList.CountBy(static row => row.id / AreaStep).ToDictionary();
    }, "mainposecont为空");

    /// <summary>The file counts in pixels of the reference screen.</summary>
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
