using CusProtobuf;

namespace Vorn.Core;

/// <summary>Dialogue lines of the wedding cut-scene.</summary>
public static class StoryDialogTable
{
    public const string configInfoPath = "storydialogecont";

    static Rows Data => Shared.Of<Rows>();

    public static void LoadData(Action<bool>? finish) => Data.Load(finish, (configInfoPath, BaseInfoLoaded));

    public static void BaseInfoLoaded(string name, object? content) =>
        Data.Store<StoryDialogECont_Assemble>(name, content, static table =>
        {
            Data.storyDialogList = table.storyDialogEContList;
            Data.storyDialogDict = table.storyDialogEContList.ById(static row => row.id);
        }, "storydialogecont为空");

    public static StoryDialogECont? GetStoryDialogConfigByID(int id) => Data.storyDialogDict.Find((uint)id);

    /// <summary>The cut-scene actors that speak this line.</summary>
    public static List<int> GetStoryActList(int id) => CellText.Integers(GetStoryDialogConfigByID(id)?.entityId);

    /// <summary>A copy of the row list; null until the table is loaded.</summary>
    public static List<StoryDialogECont>? GetStoryDialogList() => Data.storyDialogList?.ToList();

    sealed class Rows : TableRows
    {
        public List<StoryDialogECont>? storyDialogList;
        public OrderedDictionary<uint, StoryDialogECont>? storyDialogDict;
    }
}
