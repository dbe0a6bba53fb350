namespace Vorn.Engine;

/// <summary>Finds the asset that another one names.</summary>
public interface IAssetReferences
{
    /// <param name="reference">"bundle#asset", or "bundle" for its first asset.</param>
    /// <returns>None when there is no such asset or when it is of another type.</returns>
    EngineObject? Find(string reference, Type type);
}

/// <summary>The open bundles of a program. References between assets lead from one to another.</summary>
public sealed class Bundles : IAssetReferences
{
    readonly Dictionary<string, Bundle> open = [];

    internal Bundles(App app) => App = app;

    /// <summary>What can come out of a bundle.</summary>
    public AssetTypes Types { get; } = new();

    internal App App { get; }

    /// <summary>Opens a bundle; none when it isn't one, which is logged. Its assets are read when they are asked for.</summary>
    /// <param name="address">Of <see cref="Files"/>.</param>
    /// <param name="skip">How many bytes of the file come before the bundle.</param>
    public Bundle? Open(string address, int skip = 0) => Open(address, () => App.Files.DiskPath(address) is { } path
        ? new BundleData(path, skip)
        : new BundleData(App.Files.Read(address) ?? throw new FileNotFoundException("there is no such file"), skip));

    /// <inheritdoc cref="Open(string, int)"/>
    /// <param name="name">Stands in the log.</param>
    public Bundle? Open(ReadOnlyMemory<byte> file, string name, int skip = 0) => Open(name, () => new BundleData(file, skip));

    /// <inheritdoc/>
    public EngineObject? Find(string reference, Type type)
    {
        var cut = reference.IndexOf('#');
        if (!open.TryGetValue(cut < 0 ? reference : reference[..cut], out var bundle)) return null;
        return bundle.Load(cut < 0 ? null : reference[(cut + 1)..], type);
    }

    internal void Forget(Bundle bundle)
    {
        if (open.GetValueOrDefault(bundle.Id) == bundle) open.Remove(bundle.Id);
    }

    Bundle? Open(string name, Func<BundleData> getData)
    {
        BundleData? data = null;
        try
        {
            data = getData();
            var bundle = new Bundle(this, data);
            open[bundle.Id] = bundle;
            return bundle;
        }
        catch (Exception e) when (e is IOException or InvalidDataException or UnauthorizedAccessException or ArgumentException)
        {
            data?.Release();
            App.Log.Error($"Bundle '{name}' can't be opened: {e.Message}");
            return null;
        }
    }
}
