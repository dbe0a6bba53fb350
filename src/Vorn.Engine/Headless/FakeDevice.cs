/*
 * Answers device queries with fixed values or those passed to the constructor, except that a test
 * can change Connection at any time and Network reports it on the next read.
 */
namespace Vorn.Engine.Headless;

/// <summary>A device with properties chosen by the test. Records URLs instead of opening a browser.</summary>
public sealed class FakeDevice(
    string model = "Test", int memorySize = 8192, DeviceLanguage language = DeviceLanguage.ChineseSimplified) : Device
{
    public override string Id => "0123456789abcdef0123456789abcdef";

    public override string Model => model;

    public override string SystemName => "Test";

    public override DeviceLanguage Language => language;

    public override NetworkKind Network => Connection;

    public override string Address => "127.0.0.1";

    public override int MemorySize => memorySize;

    /// <summary>
    /// Derived from the total, so the default of 8192 gives 4096.
    /// </summary>
    public override int FreeMemory => memorySize / 2;

    public NetworkKind Connection { get; set; } = NetworkKind.Local;

    public List<Uri> OpenedUrls { get; } = [];

    protected override void Open(Uri address) => OpenedUrls.Add(address);
}
