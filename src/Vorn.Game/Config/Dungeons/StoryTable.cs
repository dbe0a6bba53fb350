namespace Vorn.Core;

/// <summary>Cut-scenes. The scripts keep them.</summary>
public static class StoryTable
{
    static readonly HeldTable stories = new(27);

    public static bool IsContainStoryData(int id) => stories.Has(id);

    public static string GetStoryStringByID(int id, string fieldName) => stories.Text(id, fieldName);

    public static uint GetStoryUIntByID(int id, string fieldName) => stories.UInt(id, fieldName);

    /// <summary>Rows of <see cref="StoryActionTable"/>, for a cut-scene in which a couple plays.</summary>
    public static List<int> GetStoryActionList(int id) =>
        IsContainStoryData(id) ? CellText.Integers(GetStoryStringByID(id, "actionId")) : [];
}
