using Vorn.Script;

namespace Vorn.UI;

/// <summary>A link that was tapped.</summary>
public sealed class HrefMsgInfo(int id, string name, string arg)
{
    /// <summary>Its writer's number for the kind of link; negative.</summary>
    [ForScripts]
    public int _ID { get; } = id;

    /// <summary>What the text shows.</summary>
    [ForScripts]
    public string _Name { get; } = name;

    /// <summary>What it leads to.</summary>
    [ForScripts]
    public string _Arg { get; } = arg;
}
