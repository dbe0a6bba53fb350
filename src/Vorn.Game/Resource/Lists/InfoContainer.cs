using Vorn.Engine;

namespace Vorn.Core;

public enum EInfoContainerType
{
    /// <summary>The list of downloaded files in use.</summary>
    Base,

    /// <summary>The list of files downloaded by an unfinished update.</summary>
    Temp,

    /// <summary>The cached copy of the server's list of required files.</summary>
    CndInfo,

    /// <summary>The cached copy of the server's list of optional files.</summary>
    CndOpInfo,
}

/// <summary>Reads a file list from disk and parses its header. Missing values are null.</summary>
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

    /// <summary>See <see cref="CodeLine"/>.</summary>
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
        Version = versions[0];
        PackageVerion = versions.ElementAtOrDefault(1);
    }
}
