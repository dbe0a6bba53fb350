using CusProtobuf;

namespace Vorn.Core;

/// <summary>How high over the actors of cut-scenes their names are.</summary>
public static class StoryEntityTable
{
    public const string configInfoPath = "storyentityecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (configInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? content) => Own.Take<StoryEntityECont_Assemble>(name, content,
        static table => Own.storyEntityDict = table.storyEntityEContList.ById(static row => row.id), "storyentityecont为空");

    public static StoryEntityECont? GetStoryConfigByID(int id) => Own.storyEntityDict.Find((uint)id);

    /// <summary>Metres; 0 leaves it to the actor.</summary>
    public static float GetEntityHeightByID(int id) => GetStoryConfigByID(id)?.high ?? 0;

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, StoryEntityECont>? storyEntityDict;
    }
}
