/*
 * Requests four images from the cache through either platform's entry point and checks what comes
 * back. The callbacks record the sign, the decoded width and the first byte, so the result shows
 * that each answer belongs to its request and has been converted from PNG.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class PhotoTests
{
    [Theory]
    [InlineData("AndroidPhoto")]
    [InlineData("IOSPhoto")]
    public void Each_image_comes_back_as_a_JPEG_under_its_own_sign_and_a_broken_one_is_logged(string platform)
    {
        using var stage = new GameStage();
        stage.BootToLogin();
        var (files, images) = (stage.App.Files, stage.App.Images);
        // The widths differ so that a mixed-up answer would be noticed.
        files.Write($"{files.CachePath}/1", images.EncodePng(new Texture2D(10, 4)));
        files.Write($"{files.CachePath}/2", images.EncodePng(new Texture2D(20, 4)));
        // Only the first 40 bytes are written, so this file exists but cannot be decoded. File 4
        // is never written.
        files.Write($"{files.CachePath}/3", images.EncodePng(new Texture2D(30, 4)).AsSpan(..40));
        List<(int Sign, int Width, int FirstByte)> photos = [];
        Action<string, int, BaseDelegate<int, ByteArray>> get =
            platform == "IOSPhoto" ? IosPhoto.Instance.GetPhoto : StaticModuleFunc.GetPhonePhoto;
        for (var i = 1; i <= 4; i++)
        {
            get($"{files.CachePath}/{i}", i, (sign, jpeg) =>
                photos.Add((sign, images.Decode(jpeg.Data, "")!.Width, jpeg.Data[0])));
        }
        stage.Step(frames: 5);

        // A JPEG begins with 0xFF, whereas a PNG begins with 0x89. Requests 3 and 4 get no
        // callback, only one logged error each.
        Assert.Equal([(1, 10, 0xFF), (2, 20, 0xFF)], photos);
        Assert.Equal(2, stage.Errors.Count(line => line.StartsWith($"{platform} LoadImage Error:")));
    }
}
