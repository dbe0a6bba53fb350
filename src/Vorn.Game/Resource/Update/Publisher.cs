using System.Globalization;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Decides which downloads to trust. With a publisher key, only signed files are accepted, and never a version older than the
/// last accepted one. Without a key, data is accepted unverified and downloaded code is never run.
/// </summary>
sealed class Publisher
{
    readonly string key = Deployment.Current.PublisherKey;
    SignedList? active;

    public Publisher()
    {
        var files = App.Current.Files;
        var installed = SignedList.Read(files.Read(PathManager.GetDataDownPath(SignedList.FileName)), key);
        active = SignedList.Read(files.Read(PathManager.BaseInfoPath + SignedList.FileName), key) ?? installed;
        _ = long.TryParse(files.ReadText(SerialPath), CultureInfo.InvariantCulture, out var serial);
        LastSerial = Math.Max(serial, installed?.Serial ?? 0);
    }

    public static Publisher Instance => Shared.Of<Publisher>();

    /// <summary>Stored outside the download folder, which is deleted during a repair.</summary>
    public static string SerialPath => $"{App.Current.Files.PersistentPath}/serial.txt";

    public bool IsSigningEnabled => key.Length > 0;

    public long LastSerial { get; private set; }

    /// <summary>The signed list of a version that has been accepted but not yet activated.</summary>
    public SignedList? PendingList { get; private set; }

    /// <summary>
    /// Returns a file's expected length and hash, or null if signing is disabled. For a file that isn't on the signed list,
    /// returns a value that matches no file.
    /// </summary>
    public FileChecksum? ProofOf(string name) =>
        IsSigningEnabled ? (PendingList ?? active)?.Find(name) ?? FileChecksum.None : null;

    /// <summary>True if the active version has this code under exactly this name.</summary>
    public bool IsSigned(string name, byte[] code) => active?.Find(name) == FileChecksum.Of(code);

    /// <summary>Validates an offered version's signed list and, if it is valid, stores it as the pending list.</summary>
    /// <returns>The reason for rejection, or null if the version is accepted.</returns>
    public string? ValidateVersion(byte[]? list, string version, string codeLine)
    {
        PendingList = null;
        var offered = SignedList.Read(list, key);
        if (offered == null) return "its list isn't signed by the publisher";
        if (offered.Version != version || offered.CodeLine != codeLine) return $"its list belongs to version {offered.Version}";
        if (offered.Serial < LastSerial) return $"its serial {offered.Serial} is older than the accepted serial {LastSerial}";
        PendingList = offered;
        return null;
    }

    public void OnVersionActivated()
    {
        active = PendingList ?? active;
        LastSerial = Math.Max(LastSerial, active?.Serial ?? 0);
    }
}
