/*
 * Loads the rows of cut-scene actors, indexes them by id and reads name plate heights from them.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>Name plate heights of cut-scene actors.</summary>
public static class StoryEntityTable
{
    public const string configInfoPath = "storyentityecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (configInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? content) => Data.Store<StoryEntityECont_Assemble>(name, content,
        static table => Data.storyEntityDict = table.storyEntityEContList.ById(static row => row.id), "storyentityecont为空");

    /// <summary>
    /// Shares its name with a method of StoryActionTable but returns a different row type from a
    /// different table. GetEntityHeightByID turns a null from here into 0, so an unknown id also
    /// ends in the actor's default height.
    /// </summary>
    public static StoryEntityECont? GetStoryConfigByID(int id) => Data.storyEntityDict.Find((uint)id);

    /// <summary>Metres; 0 uses the actor's default.</summary>
    public static float GetEntityHeightByID(int id) => GetStoryConfigByID(id)?.high ?? 0;

    sealed class Rows : TableRows
    {
        public OrderedDictionary<uint, StoryEntityECont>? storyEntityDict;
    }
}
