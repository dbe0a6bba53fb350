/*
 * Checks that creating a GlDevice fails with a readable StartFailure when OpenGL is missing or too
 * old. The fake surfaces stand in for a driver through GetProcAddress: one finds no function at
 * all, the other only those that report a version.
 */
using System.Runtime.InteropServices;
using Vorn.Engine.Platform;
using Vorn.Engine.Platform.Gl;

namespace Vorn.Engine.Tests;

public sealed class DriverTests
{
    /// <summary>A fake GL driver that only reports its version.</summary>
    sealed class Driver : IGlSurface
    {
        /// <summary>
        /// The fields keep the delegates alive. Native function pointers don't, and a call after
        /// the garbage collector took a delegate would crash.
        /// </summary>
        readonly GetInteger number;
        readonly GetText text;

        public Driver(int major, int minor)
        {
            var version = Marshal.StringToHGlobalAnsi($"{major}.{minor} Mesa");
            // Anything other than the major version is answered with the minor one.
            number = (name, value) => Marshal.WriteInt32(value, name == MajorVersion ? major : minor);
            text = _ => version;
        }

        delegate void GetInteger(int name, nint value);

        delegate nint GetText(int name);

        const int MajorVersion = 0x821B;

        public (int Width, int Height) VisibleSize => default;

        /// <summary>
        /// Zero means that the function doesn't exist, so the device has to check the version
        /// before it needs any other function.
        /// </summary>
        public nint GetProcAddress(string function) => function switch
        {
            "glGetIntegerv" => Marshal.GetFunctionPointerForDelegate(number),
            "glGetString" => Marshal.GetFunctionPointerForDelegate(text),
            _ => 0,
        };
    }

    sealed class NoDriver : IGlSurface
    {
        public (int Width, int Height) VisibleSize => default;

        public nint GetProcAddress(string function) => 0;
    }

    [Fact]
    public void Missing_or_old_driver_gives_a_readable_error()
    {
        Assert.Contains("no OpenGL driver", Assert.Throws<StartFailure>(() => new GlDevice(new NoDriver())).Message);
        var old = Assert.Throws<StartFailure>(() => new GlDevice(new Driver(2, 1)));
        Assert.Contains("OpenGL 3.3", old.Message);
        Assert.Contains("2.1 Mesa", old.Message);
    }
}
