namespace Vorn.Engine;

/// <summary>The values match those in the game's language tables.</summary>
public enum DeviceLanguage
{
    Unknown = 0,
    Arabic = 1,
    Chinese = 6,
    English = 10,
    Indonesian = 20,
    Japanese = 22,
    Korean = 23,
    Russian = 30,
    Thai = 36,
    Vietnamese = 39,
    ChineseSimplified = 40,
    ChineseTraditional = 41,
}

public enum NetworkKind
{
    None,

    /// <summary>Cable or wireless LAN.</summary>
    Local,

    /// <summary>A connection that may be metered, such as mobile data.</summary>
    Other,
}

/// <summary>The machine that the program runs on.</summary>
public abstract class Device
{
    /// <summary>Stable across runs; contains no personal information.</summary>
    public abstract string Id { get; }

    public abstract string Model { get; }

    /// <summary>The operating system and its version.</summary>
    public abstract string SystemName { get; }

    public abstract DeviceLanguage Language { get; }

    /// <summary>Cheap enough to be read each frame.</summary>
    public abstract NetworkKind Network { get; }

    /// <summary>The first IPv4 address, or empty if there is none.</summary>
    public abstract string Address { get; }

    /// <summary>Total memory, in MB.</summary>
    public abstract int MemorySize { get; }

    /// <summary>In MB.</summary>
    public abstract int FreeMemory { get; }

    /// <summary>Opens a URL in the browser. Only http and https are accepted.</summary>
    public bool OpenUrl(string url)
    {
        if (!Web.IsHttpUrl(url, out var uri)) return false;
        try
        {
            Open(uri);
            return true;
        }
        catch (Exception e)
        {
            App.Current.Log.Error($"'{uri}' can't be shown: {e.Message}");
            return false;
        }
    }

    protected abstract void Open(Uri address);
}
