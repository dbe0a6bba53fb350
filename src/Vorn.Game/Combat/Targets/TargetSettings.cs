using System.Globalization;
using static Vorn.Core.BattleTargetManager;

namespace Vorn.Core;

/// <summary>Applies the settings of target selection, from the constants table and from the scripts' bus messages.</summary>
sealed class TargetSettings(TargetRules rules, TargetSearch search, TargetSelection selection)
{
    /// <summary>Ids in the constants table. One row sets both the tab time and the hand-pick time.</summary>
    const int LockTimeRow = 83801, FixedRangeRow = 50108, FindTimeRow = 50113;

    /// <summary>Seconds.</summary>
    const float DefaultTabLockTime = 5, DefaultHandPickTime = 2;

    public static void UseDefaultTimes()
    {
        Config.tabLockTime = DefaultTabLockTime;
        Config.aiFightChangeTarget = DefaultHandPickTime;
    }

    /// <summary>Returns the content of a bus message as an integer. Any other content is logged, and gives null.</summary>
    public static int? ReadInteger(int id, object? content)
    {
        if (content is double or float or long or int) return (int)Convert.ToDouble(content, CultureInfo.InvariantCulture);
        LogWrongContent(id, content);
        return null;
    }

    public void ReadConstants()
    {
        if (ConstText.Float(LockTimeRow) is { } seconds) Config.tabLockTime = Config.aiFightChangeTarget = seconds;
        if (ConstText.Float(FixedRangeRow) is { } range) selection.FixedRange = range;
        if (ConstText.Float(FindTimeRow) is { } findTime) Config.toFindTime = findTime;
        selection.Mode = EFixedTargetType.none;
    }

    public void SetAttackOrder(int id, object? content)
    {
        if (content is not string order) LogWrongContent(id, content);
        else search.AttackOrder = order.JsonSimpleDecode()?.Select(ParseClass).ToArray();
    }

    public void SetPolicy(int id, object? content)
    {
        if (ReadInteger(id, content) is not { } policy) return;
        rules.Policy = (EAttackPolicy)policy;
        selection.ApplyPolicy();
        search.AttackOrder = null;
    }

    static ETargetType ParseClass(string text) =>
        uint.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var type) ? (ETargetType)type : 0;

    static void LogWrongContent(int id, object? content) =>
        CustomDebug.LogError($"Bus message {(ENotificationInfo)id} has content of the wrong type: '{content}'");
}
