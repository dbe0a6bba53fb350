/*
 * Serves emoticon rows from a list in the shared Rows object, which BaseInfoLoaded fills once the
 * file that LoadData requests has arrived.
 */
using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>Animated chat emoticons.</summary>
public static class ExpressionTable
{
    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("expressionpropecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Data.Store<ExpressionPropECont_Assemble>(name, oj,
        static table => Data.expressionInfoList = table.expressionPropEContList);

    /// <summary>
    /// Scans from the start, so the first row wins if an id occurs twice.
    /// </summary>
    [ForScripts]
    public static ExpressionPropECont? GetExpressionConfigByID(int expressionID) =>
        Data.expressionInfoList?.Find(row => row.id == expressionID);

    /// <summary>
    /// Hands out the stored list itself, so a caller's change to it shows in later lookups.
    /// </summary>
    [ForScripts]
    public static List<ExpressionPropECont>? getExpressionPropEContList() => Data.expressionInfoList;

    sealed class Rows : TableRows
    {
        public List<ExpressionPropECont>? expressionInfoList;
    }
}
