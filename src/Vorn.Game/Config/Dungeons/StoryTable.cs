namespace Vorn.Core;

/// <summary>Cut-scenes. Stored in Lua.</summary>
public static class StoryTable
{
    static readonly LuaConfigTable stories = new(27);

    public static bool IsContainStoryData(int id) => stories.Has(id);

    public static string GetStoryStringByID(int id, string fieldName) => stories.Text(id, fieldName);

    public static uint GetStoryUIntByID(int id, string fieldName) => stories.UInt(id, fieldName);

    /// <summary>The <see cref="StoryActionTable"/> ids of a cut-scene that features a couple.</summary>
    public static List<int> GetStoryActionList(int id) =>
        IsContainStoryData(id) ? CellText.Integers(GetStoryStringByID(id, "actionId")) : [];
}
