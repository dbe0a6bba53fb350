/*
 * Turns outfit glow rows, whose speed and tiling cells are text, into DressFlowLightVO values.
 * LoadData fills the index; GetDressFlowLightVo then finds a row and parses its cells. Both
 * parsers end in Split, which alone decides which number belongs to the body and which to the
 * head.
 */
using System.Numerics;
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Scrolling glows on outfits. Speed and tiling cells hold two numbers: body, then head.</summary>
public static class DressFlowLightTable
{
    public const string dressFlowPath = "dressflowecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (dressFlowPath, BaseDressFlowInfoLoaded));

    public static void BaseDressFlowInfoLoaded(string name, object? oj) => Data.Store<DressFlowECont_Assemble>(name, oj,
        static table => Data.dressFlowLightInfoDict = table.dressFlowEContList.ById(static row => row.id));

    public static DressFlowECont? GetDressFlowLightByID(int id) => Data.dressFlowLightInfoDict.Find((uint)id);

    public static DressFlowLightVO? GetDressFlowLightVo(int id)
    {
        // Keeps a call made before loading from being logged as a missing id; only an unknown id
        // in a loaded table is an error.
        if (Data.dressFlowLightInfoDict == null) return null;
        if (GetDressFlowLightByID(id) is not { } row)
        {
            CustomDebug.LogError($"[资源]在表格中找不到流光特效id（id:{(uint)id}）");
            return null;
        }
        AnalyseSpeedData(row.speedX, out var headSpeedX, out var bodySpeedX);
        AnalyseSpeedData(row.speedZ, out var headSpeedZ, out var bodySpeedZ);
        var (bodyTilling, headTilling) = AnalyseTillingData(row.tillingX, row.tillingY, row.tillingZ, row.tillingW);
        return new DressFlowLightVO
        {
            keyword = row.lightSwitch,
            texName = row.chartletName,
            col = CellText.ColorFromBytes(row.colorR, row.colorG, row.colorB, row.colorA),
            tillingBodyVector = bodyTilling,
            tillingHeadVector = headTilling,
            headSpeedX = headSpeedX,
            headSpeedZ = headSpeedZ,
            bodySpeedX = bodySpeedX,
            bodySpeedZ = bodySpeedZ,
        };
    }

    /// <summary>
    /// The out parameters put the head first, while the cell puts the body first: the numbers 0.5
    /// and 0.2 give bodySpeed 0.5 and headSpeed 0.2. The text must not be null.
    /// </summary>
    public static void AnalyseSpeedData(string speed, out float headSpeed, out float bodySpeed)
    {
        var numbers = CellText.Numbers(speed.Replace(" ", ""));
        // A wrong count is only logged, and parsing goes on: 1, 2, 3 gives body 1 and head 3.
        if (numbers.Length != 2) CustomDebug.Log("流光配置表Speed字段");
        var (body, head) = Split(numbers);
        bodySpeed = body;
        headSpeed = head;
    }

    /// <summary>
    /// Regroups four cells, one per vector component, into one vector per body part. Cells holding
    /// (1, 2), (3, 4), (5, 6) and (7, 8) give body (1, 3, 5, 7) and head (2, 4, 6, 8).
    /// </summary>
    public static (Vector4 Body, Vector4 Head) AnalyseTillingData(
        string tillingX, string tillingY, string tillingZ, string tillingW)
    {
        var (x, y, z, w) = (Pair(tillingX), Pair(tillingY), Pair(tillingZ), Pair(tillingW));
        return (new Vector4(x.Body, y.Body, z.Body, w.Body), new Vector4(x.Head, y.Head, z.Head, w.Head));
    }

    /// <summary>
    /// Unlike AnalyseSpeedData, neither strips spaces nor logs a wrong count.
    /// </summary>
    static (float Body, float Head) Pair(string cell) => Split(CellText.Numbers(cell));

    /// <summary>Missing numbers are 0. With more than two numbers, the head uses the last.</summary>
    static (float Body, float Head) Split(float[] numbers) => numbers switch
    {
        [] => (0, 0),
        [var body] => (body, 0),
        [var body, .., var head] => (body, head),
    };

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, DressFlowECont>? dressFlowLightInfoDict;
    }
}
