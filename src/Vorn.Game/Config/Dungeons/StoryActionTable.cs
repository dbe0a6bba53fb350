/*
 * Loads the rows that pair cut-scene actors with animations and serves them by id;
 * StoryTable.GetStoryActionList supplies the ids for a cut-scene.
 */
using CusProtobuf;

namespace Vorn.Core;

/// <summary>The actors and animations of a couple in a cut-scene, by career.</summary>
public static class StoryActionTable
{
    public const string configInfoPath = "storyactionecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (configInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? content) => Data.Store<StoryActionECont_Assemble>(name, content,
        static table => Data.storyDict = table.storyActionEContList.ById(static row => row.id), "storyactionecont为空");

    public static StoryActionECont? GetStoryConfigByID(int id) => Data.storyDict.Find((uint)id);

    sealed class Rows : TableRows
    {
        /// <summary>
        /// Assigned in one step from the finished result of ById, so a lookup sees either no index
        /// or a complete one.
        /// </summary>
        public OrderedDictionary<uint, StoryActionECont>? storyDict;
    }
}
