using System.Numerics;
using System.Security.Cryptography;
using System.Text;
using Vorn.Engine;
using Vorn.UI;

// What the host's services call of other subsystems, until it is built. An extension gives way to the member of the same name
// as soon as its class has one.
namespace Vorn.Core;

/// <summary>Hosts and keys of the world that this copy of the game belongs to, from the package's "deployment.json".</summary>
sealed class Deployment
{
    public string ApiHost { get; init; } = "api.invalid";

    /// <summary>Follows each text whose hash signs a web request.</summary>
    public string RequestKey { get; init; } = "";

    public static Deployment Current => Shared.Of<Place>().Settings;

    public static string AddressOf(string host) => host.Contains("://") ? host : $"https://{host}";

    sealed class Place
    {
        public Deployment Settings { get; } =
            (App.Current.Files.ReadBuiltIn("deployment") is { } file ? Records.Read<Deployment>(file) : null) ?? new Deployment();
    }
}

public static class TitleTable
{
    public static bool IsContainTitleData(int id) => false;

    public static string? GetTitleDataStringByID(int id, string fieldName) => null;
}

sealed class StandInActor
{
    public Vector3 Pos => default;
}

static class HostStandIns
{
    extension(PathManager)
    {
        public static string PersistentDataPath => $"{App.Current.Files.PersistentPath}/res/";

        public static string VornPHPPort => Deployment.AddressOf(NativeInterfaceHelp.GetUsingAPIAddress());

        public static string ReportToPHPPath => PathManager.VornPHPPort;

        public static string GetLocalIPv4() => App.Current.Device.Address;
    }

    extension(Md5)
    {
        public static string GetResInfoMd5(string name) =>
            Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(name + Deployment.Current.RequestKey)));
    }

    extension(ActorManager actors)
    {
        public StandInActor? Player => null;
    }

    extension(UICompInstanceManager panels)
    {
        public object? GetUsingUIPanel(string cid) => Shared.Of<StandInPanels>().Contains(cid) ? panels : null;
    }

    extension(StaticModuleFunc)
    {
        /// <summary>Hands the picture over as it is.</summary>
        public static void GetPhonePhoto(string imagePath, int sign, BaseDelegate<int, byte[]> callback)
        {
            if (App.Current.Files.Read(imagePath) is { } picture) callback(sign, picture);
        }
    }
}

/// <summary>Panels that a test wants to be open.</summary>
sealed class StandInPanels : HashSet<string>;
