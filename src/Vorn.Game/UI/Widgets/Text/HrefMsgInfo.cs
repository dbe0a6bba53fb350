using Vorn.Script;

namespace Vorn.UI;

/// <summary>A link that was tapped.</summary>
public sealed class HrefMsgInfo(int id, string name, string arg)
{
    /// <summary>The link type, chosen by the text's author; always negative.</summary>
    [ForScripts]
    public int _ID { get; } = id;

    /// <summary>The displayed text.</summary>
    [ForScripts]
    public string _Name { get; } = name;

    /// <summary>The link's argument, such as the id of its target.</summary>
    [ForScripts]
    public string _Arg { get; } = arg;
}
