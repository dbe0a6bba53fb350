using Vorn.Engine;

namespace Vorn.Core;

// Addresses of the content server and of the web back end.
public static partial class PathManager
{
    /// <summary>Of the content server; the back end's answer to the version request sets it.</summary>
    public static string VornPHPAdress // sic
    {
        get => Places.Content ??= $"{Deployment.AddressOf(Deployment.Current.ContentHost)}/android";
        set => Places.Content = value;
    }

    /// <summary>Of the list of optional files; null until the back end has answered.</summary>
    public static string? OpInfoUrl
    {
        get => Places.OptionalList;
        set => Places.OptionalList = value;
    }

    /// <summary>
    /// The content server's folder for the version that is wanted. It changes with that and with the level, not with
    /// <see cref="VornPHPAdress"/> alone: what belongs together comes from one server.
    /// </summary>
    public static string WebPath
    {
        get
        {
            var key = (Config.resServerLevelPath, Config.targetVersion);
            if (Places.Folder == null || Places.FolderKey != key)
            {
                (Places.FolderKey, Places.Folder) = (key, $"{VornPHPAdress}/{key.targetVersion}/{key.resServerLevelPath}/res/");
            }
            return Places.Folder;
        }
    }

    /// <summary>The web back end.</summary>
    public static string VornPHPPort => Deployment.AddressOf(NativeInterfaceHelp.GetPlatform() switch
    {
        "9001" or "9002" => Deployment.Current.RegionalApiHost,
        "9003" => Deployment.Current.ContentHost,
        _ => NativeInterfaceHelp.GetUsingAPIAddress(),
    });

    public static string ReportToPHPPath =>
        OwnAddress(Deployment.Current.ReportHosts) ?? Deployment.AddressOf(NativeInterfaceHelp.GetUsingAPIAddress());

    public static string PayPHPPort => OwnAddress(Deployment.Current.PayHosts) ?? VornPHPPort;

    static WebPlaces Places => Shared.Of<WebPlaces>();

    /// <summary>Empty when this machine has none.</summary>
    public static string GetLocalIPv4() => App.Current.Device.Address;

    static string? OwnAddress(Dictionary<string, string> hostsByPlatform) =>
        hostsByPlatform.TryGetValue(NativeInterfaceHelp.GetPlatform(), out var host) ? Deployment.AddressOf(host) : null;

    sealed class WebPlaces
    {
        public string? Content, OptionalList, Folder;
        public (string resServerLevelPath, string targetVersion) FolderKey;
    }
}
