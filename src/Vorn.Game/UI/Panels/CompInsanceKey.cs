using Vorn.Core;

namespace Vorn.UI;

/// <summary>Identifies a panel or a standalone element.</summary>
public readonly struct CompInsanceKey(string name, bool isElement) // sic
{
    public string name { get; } = name;

    public bool isElement { get; } = isElement;

    public bool IsTheSame(CompInsanceKey key) => name == key.name && isElement == key.isElement;

    /// <summary>True if the UI id table marks this name as permanently loaded.</summary>
    public bool IsResident() => !string.IsNullOrEmpty(name) && UIIDTable.isResidentUI(name);
}
