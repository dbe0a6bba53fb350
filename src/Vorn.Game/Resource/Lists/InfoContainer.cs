using Vorn.Engine;

namespace Vorn.Core;

public enum EInfoContainerType
{
    /// <summary>What the player has.</summary>
    Base,

    /// <summary>What an unfinished update has fetched.</summary>
    Temp,

    /// <summary>The server's list of required files, as it was kept.</summary>
    CndInfo,

    /// <summary>The server's list of optional files, as it was kept.</summary>
    CndOpInfo,
}

/// <summary>A list on the disk, of which mostly the head is of interest. What is missing is null.</summary>
public sealed class InfoContainer
{
    readonly string infoPath;

    public InfoContainer(EInfoContainerType ty)
    {
        infoPath = ty switch
        {
            EInfoContainerType.Base => PathManager.BaseHotInfo(),
            EInfoContainerType.Temp => PathManager.TempHotInfo(),
            EInfoContainerType.CndInfo => PathManager.CndHotInfo(),
            _ => PathManager.CndOpInfo(),
        };
        ReadContent();
    }

    public string? Version { get; private set; }

    public string? PackageVerion { get; private set; } // sic

    /// <summary>The code line.</summary>
    public string? SecondLine { get; private set; }

    public string? Content { get; private set; }

    public static string? GetSecondLineFromString(string[] strArray) => strArray.Length > 2 ? strArray[1] : null;

    public void ReadContent()
    {
        Content = App.Current.Files.ReadText(infoPath);
        var lines = Content?.Split('\n') ?? [];
        SecondLine = GetSecondLineFromString(lines);
        if (SecondLine == null) return;
        var versions = lines[0].Split('|');
        (Version, PackageVerion) = (versions[0], versions.ElementAtOrDefault(1));
    }
}
