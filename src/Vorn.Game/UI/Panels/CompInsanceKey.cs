using Vorn.Core;

namespace Vorn.UI;

/// <summary>Names a panel, or an element that is kept by itself.</summary>
public readonly struct CompInsanceKey(string name, bool isElement) // sic
{
    public string name { get; } = name;

    public bool isElement { get; } = isElement;

    public bool IsTheSame(CompInsanceKey key) => name == key.name && isElement == key.isElement;

    /// <summary>It is never given up.</summary>
    public bool IsResident() => !string.IsNullOrEmpty(name) && UIIDTable.isResidentUI(name);
}
