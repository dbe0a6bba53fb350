/*
 * Loads the scene AI rows through a single handler into a dictionary in the shared Rows, which
 * GetSceneAIConfigByID then searches, so LoadData has to finish before lookups can find anything.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>AI-controlled characters that belong to a scene.</summary>
public static class SceneAITable
{
    public const string configInfoPath = "sceneaiecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (configInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? oj) => Data.Store<SceneAiECont_Assemble>(name, oj,
        static table => Data.sceneAIDict = table.sceneAiEContList.ById(static row => row.id));

    /// <summary>
    /// The cast matches the unsigned ids that key the dictionary.
    /// </summary>
    public static SceneAiECont? GetSceneAIConfigByID(int id) => Data.sceneAIDict.Find((uint)id);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, SceneAiECont>? sceneAIDict;
    }
}
