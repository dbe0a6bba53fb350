using CusProtobuf;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// Tutorial targets in the UI and pointer styles. The tutorial steps are passed directly to GuideLogicManager.
/// </summary>
public static class GuideTable
{
    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, ("guideuinameecont", OnGuideUINameEcontLoaded));

    public static void OnGuideUINameEcontLoaded(string name, object? content) =>
        Data.Store<GuideUINameECont_Assemble>(name, content, static table =>
        {
            Data.guideUINameDic = table.guideUINameEContList.LastById(static row => row.id);
            Data.Request("guidepointtypeecont", OnGuidePointTypeEcontLoaded);
        }, "非强制引导UI路径表内容为空", isError: true);

    public static void OnGuidePointTypeEcontLoaded(string name, object? content) =>
        Data.Store<GuidePointTypeECont_Assemble>(name, content, static table =>
        {
            Data.guidePointTypeDic = table.guidePointTypeEContList.LastById(static row => row.id);
            Data.Request("guideecont", OnGuideEcontLoaded);
        }, "非强制引导指引方式表内容为空", isError: true);

    public static void OnGuideEcontLoaded(string name, object? content) => Data.Store<GuideECont_Assemble>(name, content,
        static table => GuideLogicManager.Instance.InitInfo(table.guideEContList), "非强制引导表内容为空", isError: true);

    /// <summary>The panel name and the name of an element in that panel.</summary>
    public static string[]? GetGuideUINamePathByID(uint id) => Data.guideUINameDic.Find(id)?.uiName.JsonSimpleDecode();

    /// <summary>"1" for a finger, "2" for a circle, "3" for a frame that shrinks.</summary>
    public static string[]? GetGuidePointTypeByID(uint id) => Data.guidePointTypeDic.Find(id)?.pointerType.JsonSimpleDecode();

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, GuideUINameECont>? guideUINameDic;
        public OrderedDictionary<uint, GuidePointTypeECont>? guidePointTypeDic;
    }
}
