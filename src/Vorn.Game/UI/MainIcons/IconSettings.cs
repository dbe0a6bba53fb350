namespace Vorn.UI;

/// <param name="count">The dot shows if this is positive.</param>
/// <param name="showCount">The number on the dot; 0 for none.</param>
public readonly record struct RedDotInfo(int count, int showCount);

/// <summary>The sprites and the caption of a main screen icon. Null leaves a value as it is.</summary>
public readonly record struct IconInfo(string? bg, string? icon, string? name);

/// <summary>What the scripts have set for functions, kept for the time when their icons are built.</summary>
sealed class IconSettings
{
    readonly Dictionary<uint, RedDotInfo> funcRedDict = [];
    readonly Dictionary<uint, TimeInfo> timeBuffer = [];
    readonly Dictionary<uint, IconInfo> iconBuffer = [];

    /// <summary>Includes the functions that have no icon.</summary>
    public int switchRedCount => funcRedDict.Values.Sum(static dot => dot.count);

    public void SetRedDot(uint funcId, RedDotInfo dot) => funcRedDict[funcId] = dot;

    public void SetTimer(uint funcId, TimeInfo timer) => timeBuffer[funcId] = timer;

    /// <summary>An empty value gives the icon the table's value again.</summary>
    public void SetLook(uint funcId, IconInfo look)
    {
        var old = iconBuffer.GetValueOrDefault(funcId);
        iconBuffer[funcId] = new IconInfo(Merge(look.bg, old.bg), Merge(look.icon, old.icon), Merge(look.name, old.name));
    }

    /// <summary>The timer moves into the icon. The red dot and the look are also kept for the function's next icon.</summary>
    public void ApplyTo(MainIconManager.MainIconInfo icon)
    {
        timeBuffer.Remove(icon.FuncId, out var timer);
        icon.SetTimer(timer);
        icon.SetRedDot(funcRedDict.GetValueOrDefault(icon.FuncId));
        icon.SetLook(iconBuffer.GetValueOrDefault(icon.FuncId));
    }

    public void Clear()
    {
        funcRedDict.Clear();
        timeBuffer.Clear();
        iconBuffer.Clear();
    }

    static string? Merge(string? value, string? old) => value == "" ? null : value ?? old;
}
