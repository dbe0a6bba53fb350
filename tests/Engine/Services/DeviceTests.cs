/*
 * Checks how DesktopDevice turns a locale into a language, and whether the values it reads from
 * the real machine are plausible.
 */
using Vorn.Engine.Headless;

namespace Vorn.Engine.Tests;

public sealed class DeviceTests
{
    /// <summary>
    /// The script or region picks the Chinese variant: CN and Hans give simplified, TW and Hant
    /// traditional, and a bare "zh" stays undecided. Both '_' and '-' separate the parts.
    /// </summary>
    [Theory]
    [InlineData("zh_CN.UTF-8", DeviceLanguage.ChineseSimplified)]
    [InlineData("zh-Hans-SG", DeviceLanguage.ChineseSimplified)]
    [InlineData("zh-Hant", DeviceLanguage.ChineseTraditional)]
    [InlineData("zh_TW.Big5", DeviceLanguage.ChineseTraditional)]
    [InlineData("zh", DeviceLanguage.Chinese)]
    [InlineData("ko_KR.UTF-8", DeviceLanguage.Korean)]
    [InlineData("en-GB", DeviceLanguage.English)]
    [InlineData("C.UTF-8", DeviceLanguage.Unknown)]
    [InlineData("", DeviceLanguage.Unknown)]
    public void Locale_maps_to_a_language(string locale, DeviceLanguage expected) =>
        Assert.Equal(expected, new DesktopDevice(new MemoryFiles("/keep"), locale: locale).Language);

    [Fact]
    public void Real_device_reports_plausible_values()
    {
        var files = new MemoryFiles("/keep");
        var device = new DesktopDevice(files, localServers: true);
        Assert.Equal(32, device.Id.Length);
        // The Id must be stable, so a second device over the same files has to report it again.
        Assert.Equal(device.Id, new DesktopDevice(files).Id);
        Assert.InRange(device.FreeMemory, 1, device.MemorySize);
        Assert.NotEqual(NetworkKind.None, device.Network);
        // An empty address is accepted too.
        Assert.Matches("^$|^\\d+\\.\\d+\\.\\d+\\.\\d+$", device.Address);
        Assert.InRange(ProcessMemory.Used, 1, device.MemorySize);
    }
}
