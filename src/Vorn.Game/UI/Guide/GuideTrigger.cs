using System.Globalization;
using Vorn.Core;

namespace Vorn.UI;

/// <summary>The kinds of condition that begin and end a tutorial step. All but the first take a task id.</summary>
public enum GuideTriggerType
{
    /// <summary>The element that the step points at was tapped.</summary>
    ReleaseTrigger,
    AcceptTask,
    ReachTask,
    FinishTask,

    /// <summary>Also holds for a task that is only reached.</summary>
    ReleaseTriggerOrFinishTask,
    ReleaseTriggerOrAcceptTask,
}

public enum GuideShowLimitType
{
    DupType = 1,
}

/// <summary>The condition that begins or ends a tutorial step.</summary>
public sealed class GuideTrigger
{
    public readonly GuideTriggerType type;
    public readonly string? param;

    /// <param name="condition">"[type,parameter]". An empty text waits for a tap.</param>
    public GuideTrigger(string? condition)
    {
        var (number, text) = Parse(condition);
        type = (GuideTriggerType)number;
        param = text;
    }

    /// <summary>The parameter as a task id, or null if it is no number.</summary>
    internal int? TaskId => int.TryParse(param, CultureInfo.InvariantCulture, out var id) ? id : null;

    internal static (uint Type, string? Param) Parse(string? condition)
    {
        var items = condition.JsonSimpleDecode() ?? [];
        var isNumber = uint.TryParse(items.FirstOrDefault(), CultureInfo.InvariantCulture, out var type);
        return (isNumber ? type : 0, items.ElementAtOrDefault(1));
    }
}

/// <summary>The condition under which a tutorial step's pointer may be shown.</summary>
public sealed class GuideShowTrigger
{
    public readonly GuideShowLimitType showLimitType;
    public readonly string? param;

    /// <param name="condition">"[type,parameter]". An empty text sets no limit.</param>
    public GuideShowTrigger(string? condition)
    {
        var (number, text) = GuideTrigger.Parse(condition);
        showLimitType = (GuideShowLimitType)number;
        param = text;
    }
}
