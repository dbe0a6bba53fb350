namespace Vorn.Core;

// JSON events and responses from the host. One JSON text is deserialised as several of these types, so fields that are
// missing or have a different type keep their defaults.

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

/// <summary>The host's progress with the OBB expansion file, in percent.</summary>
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
