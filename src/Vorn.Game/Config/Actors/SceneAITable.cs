using CusProtobuf;

namespace Vorn.Core;

/// <summary>Characters that belong to a scene and act by themselves.</summary>
public static class SceneAITable
{
    public const string configInfoPath = "sceneaiecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (configInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Own.Take<SceneAiECont_Assemble>(name, oj,
        static table => Own.sceneAIDict = table.sceneAiEContList.ById(static row => row.id));

    public static SceneAiECont? GetSceneAIConfigByID(int id) => Own.sceneAIDict.Find((uint)id);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, SceneAiECont>? sceneAIDict;
    }
}
