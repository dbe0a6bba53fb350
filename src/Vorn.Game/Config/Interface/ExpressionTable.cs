using CusProtobuf;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>The moving little pictures that players put into their messages.</summary>
public static class ExpressionTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("expressionpropecont", BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Own.Take<ExpressionPropECont_Assemble>(name, oj,
        static table => Own.expressionInfoList = table.expressionPropEContList);

    [ForScripts]
    public static ExpressionPropECont? GetExpressionConfigByID(int expressionid) =>
        Own.expressionInfoList?.Find(row => row.id == expressionid);

    [ForScripts]
    public static List<ExpressionPropECont>? getExpressionPropEContList() => Own.expressionInfoList;

    sealed class Rows : TableRows
    {
        public List<ExpressionPropECont>? expressionInfoList;
    }
}
