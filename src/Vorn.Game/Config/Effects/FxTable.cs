using System.Numerics;
using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>UI effects, footprint effects and the list of effects to preload.</summary>
public static class FxTable
{
    public const string fxInfoPath = "uifxecont", footPrintfxInfoPath = "footmarkfxecont", preloadFxInfoPath = "preloadfxecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (fxInfoPath, BaseInfoLoaded));

    public static UIFxECont? GetBaseInfoByTypeID(int id) => Data.fxInfoDict.Find(id);

    public static FootMarkFxECont? GetFootmarkByID(int id) => Data.footMarkDict.Find(id);

    public static List<PreloadFxECont>? GetPreloadFxEcontList() => Data.preloadFxList;

    /// <summary>The distinct names of UI effects with a finite duration; null until the table is loaded.</summary>
    public static List<string>? GetFxList() =>
        Data.fxInfoDict?.Values.Where(static row => row.duration != 0).Select(static row => row.fx_cn_a ?? "").ToNames();

    /// <summary>Returns a screen position in pixels.</summary>
    /// <param name="anchorType">The screen anchor that the offset is relative to.</param>
    /// <param name="autoResolution">The offset is in reference-resolution pixels and is scaled to the screen.</param>
    public static Vector2 GetFxPos(uint anchorType, float posx, float posy, bool autoResolution) =>
        EffectManager.GetAnchorPos(anchorType) + (new Vector2(posx, posy) * (autoResolution ? UIRoot.ScaleFactorBaseOn720 : 1));

    /// <param name="x">Overrides the row's value, as does <paramref name="y"/>.</param>
    public static Vector2 ChangeInfoToPos(UIFxECont info, float? x, float? y) =>
        GetFxPos(info.anchorType, x ?? info.posx, y ?? info.posy, autoResolution: true);

    static void BaseInfoLoaded(string name, object? oj) => Data.Store<UIFxECont_Assemble>(name, oj, static table =>
    {
        Data.fxInfoDict = table.uIFxEContList.LastById(static row => (int)row.id);
        Data.Request(footPrintfxInfoPath, FootMarkInfoLoaded);
    });

    static void FootMarkInfoLoaded(string name, object? oj) => Data.Store<FootMarkFxECont_Assemble>(name, oj, static table =>
    {
        Data.footMarkDict = table.footMarkFxEContList.LastById(static row => (int)row.id);
        Data.Request(preloadFxInfoPath, OnPreloadFxInfoLoaded);
    });

    static void OnPreloadFxInfoLoaded(string name, object? oj) => Data.Store<PreloadFxECont_Assemble>(name, oj,
        static table => Data.preloadFxList = table.preloadFxEContList, "PreloadFx为空");

    sealed class Rows : TableRows
    {
        public OrderedDictionary<int, UIFxECont>? fxInfoDict;
        public OrderedDictionary<int, FootMarkFxECont>? footMarkDict;
        public List<PreloadFxECont>? preloadFxList;
    }
}
