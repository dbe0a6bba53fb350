namespace Vorn.Core;

/// <summary>The back end's switch for the progress display of the loading and reconnect views.</summary>
public sealed class ServerScreenData
{
    /// <summary>"success" in a valid response.</summary>
    public string state { get; set; } = "";

    /// <summary>1 shows the progress; any other value hides it.</summary>
    public int data { get; set; }
}
