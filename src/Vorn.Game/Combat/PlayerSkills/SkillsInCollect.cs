namespace Vorn.Core;

/// <summary>One skill slot of automatic battle.</summary>
/// <param name="ids">Alternative skills; the first that is unlocked fills the slot.</param>
public readonly record struct SkillsInCollect(int[] ids)
{
    /// <summary>Returns 0 when none is unlocked.</summary>
    public int GetUnlocked(ReadOnlySpan<int> unlocked)
    {
        foreach (var id in ids)
        {
            if (unlocked.Contains(id)) return id;
        }
        return 0;
    }

    /// <summary>Parses slots such as "[[1_2],[3],[]]". Invalid ids are logged and skipped.</summary>
    internal static SkillsInCollect[] GetCollectInfos(string? skillIndex)
    {
        if (string.IsNullOrEmpty(skillIndex)) CustomDebug.Log("玩家挂机相关未配置");
        return Array.ConvertAll(skillIndex.JsonSimpleDecode() ?? [],
            slot => new SkillsInCollect([.. CellText.Integers(slot.Trim().Replace('_', ','))]));
    }
}
