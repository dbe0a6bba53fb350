namespace Vorn.Core;

// Events of the host and its answers, read from JSON texts. Each text is read as more than one of these, so what a text
// lacks or means otherwise stays as it is here.

public sealed class NativMessage // sic
{
    public string? msgName;
    public ScreenData data = new();
}

/// <summary>Pixels.</summary>
public sealed class ScreenData
{
    public int width;
    public int height;
}

public sealed class InitCallBackMessage
{
    public string? msgName;
    public InitCallBackData data = new();
}

public sealed class InitCallBackData
{
    public string? game_id;
    public string? partner_id;
    public string? game_pkg;
}

/// <summary>How far the host is with the package's second file, in percent.</summary>
public sealed class ObbMessage
{
    public string? msgName;
    public int data;
}

/// <summary>Megabytes.</summary>
public sealed class MemoryData
{
    public float maxMemory;
    public float totalMemory;
    public float freeMemory;
}
