using System.Globalization;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Decides what this installation takes from the network. With the publisher's key, that is what he signed, and no version
/// before the last one that was taken. Without it, data comes as it comes, and no code from there runs.
/// </summary>
sealed class Publisher
{
    readonly string key = Deployment.Current.PublisherKey;
    readonly SignedList? installed;
    SignedList? inForce;

    public Publisher()
    {
        var files = App.Current.Files;
        installed = SignedList.Read(files.Read(PathManager.GetDataDownPath(SignedList.FileName)), key);
        inForce = SignedList.Read(files.Read(PathManager.BaseInfoPath + SignedList.FileName), key);
        _ = long.TryParse(files.ReadText(SerialPath), CultureInfo.InvariantCulture, out var serial);
        LastSerial = Math.Max(serial, installed?.Serial ?? 0);
    }

    public static Publisher Instance => Shared.Of<Publisher>();

    /// <summary>Not among the downloads, which are deleted when something is wrong with them.</summary>
    public static string SerialPath => $"{App.Current.Files.PersistentPath}/serial.txt";

    public bool Signs => key.Length > 0;

    public long LastSerial { get; private set; }

    /// <summary>Of the version that was taken and isn't in force yet.</summary>
    public SignedList? ComingList { get; private set; }

    /// <summary>What a download must be. None when nobody signs; without a place in the signed list, nothing will do.</summary>
    public FileProof? ProofOf(string name) => Signs ? (ComingList ?? inForce)?.Find(name) ?? FileProof.None : null;

    /// <summary>True for code that the publisher signed under this very name.</summary>
    public bool Vouches(string name, byte[] code)
    {
        if (!Signs) return false;
        var proof = FileProof.Of(code);
        return inForce?.Find(name) == proof || installed?.Find(name) == proof;
    }

    /// <summary>Looks at the signed list of a version that is offered.</summary>
    /// <returns>Why the version is refused; none when it's taken, and its files with it.</returns>
    public string? Refuse(byte[]? list, string version, string codeLine)
    {
        ComingList = null;
        var offered = SignedList.Read(list, key);
        if (offered == null) return "its list isn't signed by the publisher";
        if (offered.Version != version || offered.CodeLine != codeLine) return $"its list is that of {offered.Version}";
        if (offered.Serial < LastSerial) return $"it's older ({offered.Serial}) than what was here before ({LastSerial})";
        ComingList = offered;
        return null;
    }

    public void OnVersionInForce()
    {
        inForce = ComingList ?? inForce;
        LastSerial = Math.Max(LastSerial, inForce?.Serial ?? 0);
    }
}
