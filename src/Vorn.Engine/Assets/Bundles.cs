namespace Vorn.Engine;

/// <summary>Resolves references between assets.</summary>
public interface IAssetReferences
{
    /// <param name="reference">"bundle#asset", or just "bundle" for its main asset.</param>
    /// <returns>Null if the asset is missing or has another type.</returns>
    EngineObject? Find(string reference, Type type);
}

/// <summary>The app's open bundles; resolves asset references between them.</summary>
public sealed class Bundles : IAssetReferences
{
    readonly Dictionary<string, Bundle> open = [];

    internal Bundles(App app) => App = app;

    public AssetTypes Types { get; } = new();

    internal App App { get; }

    /// <summary>Opens a bundle, whose assets load on demand. Logs an error and returns null if that fails.</summary>
    /// <param name="path">A path as <see cref="Files"/> accepts it.</param>
    /// <param name="skip">The bundle's byte offset in the file.</param>
    public Bundle? Open(string path, int skip = 0) => LogIfFailed(path, TryOpen(path, skip, out var error), error);

    /// <inheritdoc cref="Open(string, int)"/>
    /// <param name="name">Used in log messages.</param>
    public Bundle? Open(ReadOnlyMemory<byte> file, string name, int skip = 0) =>
        LogIfFailed(name, TryOpen(() => new BundleData(file, skip), out var error), error);

    /// <summary>Like <see cref="Open(string, int)"/>, but leaves logging the error to the caller.</summary>
    public Bundle? TryOpen(string path, int skip, out string? error) => TryOpen(
        () => App.Files.DiskPath(path) is { } diskPath
            ? new BundleData(diskPath, skip)
            : new BundleData(App.Files.Read(path) ?? throw new FileNotFoundException("there is no such file"), skip),
        out error);

    /// <inheritdoc/>
    public EngineObject? Find(string reference, Type type)
    {
        var separator = reference.IndexOf('#');
        if (!open.TryGetValue(separator < 0 ? reference : reference[..separator], out var bundle)) return null;
        return bundle.Load(separator < 0 ? null : reference[(separator + 1)..], type);
    }

    internal void Unregister(Bundle bundle)
    {
        if (open.GetValueOrDefault(bundle.Id) == bundle) open.Remove(bundle.Id);
    }

    Bundle? LogIfFailed(string name, Bundle? bundle, string? error)
    {
        if (bundle == null) App.Log.Error($"Bundle '{name}' can't be opened: {error}");
        return bundle;
    }

    Bundle? TryOpen(Func<BundleData> getData, out string? error)
    {
        error = null;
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
            error = e.Message;
            return null;
        }
    }
}
