using CusProtobuf;

namespace Vorn.Core;

/// <summary>Who plays a couple in a cut-scene, by their careers, and how they move.</summary>
public static class StoryActionTable
{
    public const string configInfoPath = "storyactionecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (configInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? content) => Own.Take<StoryActionECont_Assemble>(name, content,
        static table => Own.storyDict = table.storyActionEContList.ById(static row => row.id), "storyactionecont为空");

    public static StoryActionECont? GetStoryConfigByID(int id) => Own.storyDict.Find((uint)id);

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, StoryActionECont>? storyDict;
    }
}
