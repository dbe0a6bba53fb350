using System.Numerics;
using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Effects of the interface, footprints, and what effects are loaded before somebody sees them.</summary>
public static class FxTable
{
    public const string fxInfoPath = "uifxecont", footPrintfxInfoPath = "footmarkfxecont", preloadFxInfoPath = "preloadfxecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (fxInfoPath, BaseInfoLoaded));

    public static UIFxECont? GetBaseInfoByTypeID(int id) => Own.fxInfoDict.Find(id);

    public static FootMarkFxECont? GetFootmarkByID(int id) => Own.footMarkDict.Find(id);

    public static List<PreloadFxECont>? GetPreloadFxEcontList() => Own.preloadFxList;

    /// <summary>The names of all interface effects that end by themselves, each once; null before they are loaded.</summary>
    public static List<string>? GetFxList() =>
        Own.fxInfoDict?.Values.Where(static row => row.duration != 0).Select(static row => row.fx_cn_a ?? "").ToNames();

    /// <summary>A place in pixels.</summary>
    /// <param name="anchorType">The point of the screen that the place is counted from.</param>
    /// <param name="autoResolution">The steps from there are those of the reference screen.</param>
    public static Vector2 GetFxPos(uint anchorType, float posx, float posy, bool autoResolution) =>
        EffectManager.GetAnchorPos(anchorType) + (new Vector2(posx, posy) * (autoResolution ? UIRoot.ScaleFactorBaseOn720 : 1));

    /// <param name="x">In place of what the row says, like <paramref name="y"/>.</param>
    public static Vector2 ChangeInfoToPos(UIFxECont info, float? x, float? y) =>
        GetFxPos(info.anchorType, x ?? info.posx, y ?? info.posy, autoResolution: true);

    static void BaseInfoLoaded(string name, object? oj) => Own.Take<UIFxECont_Assemble>(name, oj, static table =>
    {
        Own.fxInfoDict = table.uIFxEContList.LastById(static row => (int)row.id);
        Own.Request(footPrintfxInfoPath, FootMarkInfoLoaded);
    });

    static void FootMarkInfoLoaded(string name, object? oj) => Own.Take<FootMarkFxECont_Assemble>(name, oj, static table =>
    {
        Own.footMarkDict = table.footMarkFxEContList.LastById(static row => (int)row.id);
        Own.Request(preloadFxInfoPath, OnPreloadFxInfoLoaded);
    });

    static void OnPreloadFxInfoLoaded(string name, object? oj) => Own.Take<PreloadFxECont_Assemble>(name, oj,
        static table => Own.preloadFxList = table.preloadFxEContList, "PreloadFx为空");

    sealed class Rows : TableRows
    {
        public OrderedDictionary<int, UIFxECont>? fxInfoDict;
        public OrderedDictionary<int, FootMarkFxECont>? footMarkDict;
        public List<PreloadFxECont>? preloadFxList;
    }
}
