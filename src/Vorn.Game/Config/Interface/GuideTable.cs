using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// The parts of the interface at which the tutorial points, and how it does. Its steps go straight to their manager.
/// </summary>
public static class GuideTable
{
    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, ("guideuinameecont", OnGuideUINameEcontLoaded));

    public static void OnGuideUINameEcontLoaded(string name, object? content) =>
        Own.Take<GuideUINameECont_Assemble>(name, content, static table =>
        {
            Own.guideUINameDic = table.guideUINameEContList.LastById(static row => row.id);
            Own.Request("guidepointtypeecont", OnGuidePointTypeEcontLoaded);
        }, "非强制引导UI路径表内容为空", isError: true);

    public static void OnGuidePointTypeEcontLoaded(string name, object? content) =>
        Own.Take<GuidePointTypeECont_Assemble>(name, content, static table =>
        {
            Own.guidePointTypeDic = table.guidePointTypeEContList.LastById(static row => row.id);
            Own.Request("guideecont", OnGuideEcontLoaded);
        }, "非强制引导指引方式表内容为空", isError: true);

    public static void OnGuideEcontLoaded(string name, object? content) => Own.Take<GuideECont_Assemble>(name, content,
        static table => GuideLogicManager.Instance.InitInfo(table.guideEContList), "非强制引导表内容为空", isError: true);

    /// <summary>A panel and an element in it.</summary>
    public static string[]? GetGuideUINamePathByID(uint id) => Own.guideUINameDic.Find(id)?.uiName.JsonSimpleDecode();

    /// <summary>"1" for a finger, "2" for a circle, "3" for a frame that shrinks.</summary>
    public static string[]? GetGuidePointTypeByID(uint id) => Own.guidePointTypeDic.Find(id)?.pointerType.JsonSimpleDecode();

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, GuideUINameECont>? guideUINameDic;
        public OrderedDictionary<uint, GuidePointTypeECont>? guidePointTypeDic;
    }
}
