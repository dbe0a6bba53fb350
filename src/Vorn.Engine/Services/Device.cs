namespace Vorn.Engine;

/// <summary>Numbers as the language tables of the game know them.</summary>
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

    /// <summary>One that may cost money by the byte.</summary>
    Other,
}

/// <summary>The machine that the program runs on.</summary>
public abstract class Device
{
    /// <summary>Stays the same from run to run and says nothing about its owner.</summary>
    public abstract string Id { get; }

    public abstract string Model { get; }

    /// <summary>The operating system and its version.</summary>
    public abstract string SystemName { get; }

    public abstract DeviceLanguage Language { get; }

    /// <summary>Cheap enough to be read each frame.</summary>
    public abstract NetworkKind Network { get; }

    /// <summary>Its first IPv4 address, empty when it has none.</summary>
    public abstract string Address { get; }

    /// <summary>All its memory, in MB.</summary>
    public abstract int MemorySize { get; }

    /// <summary>What is left of it, in MB.</summary>
    public abstract int FreeMemory { get; }

    /// <summary>Shows a page in the browser. Anything but http and https is refused.</summary>
    public bool OpenAddress(string address)
    {
        if (!Web.IsAddress(address, out var uri)) return false;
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
