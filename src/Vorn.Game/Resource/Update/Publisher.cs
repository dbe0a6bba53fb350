using System.Globalization;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Decides which downloads to trust. With a publisher key, only signed files are accepted, and never a version older than the
/// newest signed list on this disk. Without a key, data is accepted unverified and downloaded code is never run.
/// </summary>
sealed class Publisher
{
    readonly string key = Deployment.Current.PublisherKey;
    readonly SignedList? accepted, newest;
    SignedList? active;

    public Publisher()
    {
        accepted = Read(AcceptedPath);
        var downloaded = Read(PathManager.BaseInfoPath + SignedList.FileName);
        var installed = Read(PathManager.GetDataDownPath(SignedList.FileName));
        active = downloaded ?? installed;
        newest = new[] { accepted, downloaded, installed }.MaxBy(static list => list?.Serial);
        LastSerial = newest?.Serial ?? 0;
        // An earlier client wrote the number together with the downloaded list, which proves it. If both are there and differ,
        // the number is damaged.
        if (accepted == null && downloaded == null) LastSerial = Math.Max(LastSerial, ReadNumber(OldSerialPath));
    }

    public static Publisher Instance => Shared.Of<Publisher>();

    /// <summary>
    /// A copy of the last accepted list. Stored outside the download folder, which is deleted during a repair. A bare serial
    /// would not show that it is damaged.
    /// </summary>
    public static string AcceptedPath => $"{App.Current.Files.PersistentPath}/accepted-{SignedList.FileName}";

    /// <summary>The serial that earlier clients stored in place of the list.</summary>
    public static string OldSerialPath => $"{App.Current.Files.PersistentPath}/serial.txt";

    public bool IsSigningEnabled => key.Length > 0;

    public long LastSerial { get; private set; }

    /// <summary>The signed list of a version that has been accepted but not yet activated.</summary>
    public SignedList? PendingList { get; private set; }

    /// <summary>Must run before anything can delete the downloads, because the newest list may be stored only there.</summary>
    /// <exception cref="IOException">The disk is full or read-only.</exception>
    public void KeepNewestList()
    {
        if (newest == null || newest.Serial < LastSerial || newest.Serial == accepted?.Serial) return;
        App.Current.Files.Write(AcceptedPath, newest.File, durable: true);
    }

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

    static long ReadNumber(string path)
    {
        _ = long.TryParse(App.Current.Files.ReadText(path), CultureInfo.InvariantCulture, out var number);
        return number;
    }

    SignedList? Read(string path) => SignedList.Read(App.Current.Files.Read(path), key);
}
