using Vorn.Engine;

namespace Vorn.Core;

// URLs of the content server and the web back end.
public static partial class PathManager
{
    /// <summary>The content server's URL. Set from the back end's response to the version request.</summary>
    public static string VornPHPAdress // sic
    {
        get => Urls.Content ??= $"{Deployment.UrlOf(Deployment.Current.ContentHost)}/android";
        set => Urls.Content = value;
    }

    /// <summary>The URL of the optional file list; null until the back end has responded.</summary>
    public static string? OpInfoUrl
    {
        get => Urls.OptionalList;
        set => Urls.OptionalList = value;
    }

    /// <summary>
    /// The content server's folder for the target version. Recomputed only when the target version or resource level changes,
    /// not when <see cref="VornPHPAdress"/> does, so that all files of a version come from the same server.
    /// </summary>
    public static string WebPath
    {
        get
        {
            var key = (Config.resServerLevelPath, Config.targetVersion);
            if (Urls.Folder == null || Urls.FolderKey != key)
            {
                Urls.FolderKey = key;
                Urls.Folder = $"{VornPHPAdress}/{key.targetVersion}/{key.resServerLevelPath}/res/";
            }
            return Urls.Folder;
        }
    }

    /// <summary>The web back end's URL.</summary>
    public static string VornPHPPort => Deployment.UrlOf(NativeInterfaceHelp.GetPlatform() switch
    {
        "9001" or "9002" => Deployment.Current.RegionalApiHost,
        "9003" => Deployment.Current.ContentHost,
        _ => NativeInterfaceHelp.GetUsingAPIAddress(),
    });

    public static string ReportToPHPPath =>
        PlatformUrl(Deployment.Current.ReportHosts) ?? Deployment.UrlOf(NativeInterfaceHelp.GetUsingAPIAddress());

    public static string PayPHPPort => PlatformUrl(Deployment.Current.PayHosts) ?? VornPHPPort;

    static UrlState Urls => Shared.Of<UrlState>();

    /// <summary>Empty if this machine has no IPv4 address.</summary>
    public static string GetLocalIPv4() => App.Current.Device.Address;

    static string? PlatformUrl(Dictionary<string, string> hostsByPlatform) =>
        hostsByPlatform.TryGetValue(NativeInterfaceHelp.GetPlatform(), out var host) ? Deployment.UrlOf(host) : null;

    sealed class UrlState
    {
        public string? Content, OptionalList, Folder;
        public (string resServerLevelPath, string targetVersion) FolderKey;
    }
}
