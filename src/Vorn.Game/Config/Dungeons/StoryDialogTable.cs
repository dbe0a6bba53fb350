using CusProtobuf;

namespace Vorn.Core;

/// <summary>What is said in the cut-scene of a wedding.</summary>
public static class StoryDialogTable
{
    public const string configInfoPath = "storydialogecont";

    static Rows Own => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Own.Load(finish, (configInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? content) =>
        Own.Take<StoryDialogECont_Assemble>(name, content, static table =>
        {
            Own.storyDialogList = table.storyDialogEContList;
            Own.storyDialogDict = table.storyDialogEContList.ById(static row => row.id);
        }, "storydialogecont为空");

    public static StoryDialogECont? GetStoryDialogConfigByID(int id) => Own.storyDialogDict.Find((uint)id);

    /// <summary>The actors of the cut-scene who say it.</summary>
    public static List<int> GetStoryActList(int id) => CellText.Integers(GetStoryDialogConfigByID(id)?.entityId);

    /// <summary>All rows, in a list that the caller may change; null before they are loaded.</summary>
    public static List<StoryDialogECont>? GetStoryDialogList() => Own.storyDialogList?.ToList();

    sealed class Rows : TableRows
    {
        public List<StoryDialogECont>? storyDialogList;
        public OrderedDictionary<uint, StoryDialogECont>? storyDialogDict;
    }
}
