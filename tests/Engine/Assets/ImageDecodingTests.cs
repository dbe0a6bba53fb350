/*
 * Checks how images are encoded and decoded, both directly through the stage's Images and as
 * textures in bundles. Pixel rows are stored bottom first, with four bytes per pixel except in
 * Alpha textures, and many expected positions depend on that. Small gives the reference texture,
 * WithSize and Crc forge a PNG header, and Pack wraps a PNG in a bundle texture. Because the
 * workers are real threads here, a bundle texture can be returned before its pixels have been
 * decoded.
 */
using System.Buffers.Binary;

namespace Vorn.Engine.Tests;

public sealed class ImageDecodingTests : IDisposable
{
    // Images are decoded on worker threads, as in the running game.
    readonly Stage stage = new(change: static setup => setup with { Workers = TaskScheduler.Default });

    public void Dispose() => stage.Dispose();

    /// <summary>A 3 x 2 texture whose bottom row is transparent.</summary>
    static Texture2D Small()
    {
        var texture = new Texture2D(3, 2);
        // The first twelve bytes are the bottom row, with alpha 64, 128 and 0; the top row is
        // opaque red, green and blue. The last bottom pixel has a colour although its alpha is 0.
        byte[] pixels = [200, 10, 0, 64, 0, 200, 0, 128, 5, 6, 7, 0, 255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255];
        pixels.CopyTo(texture.Pixels, 0);
        return texture;
    }

    // Only the top left corner of the stored image is white.
    [Theory]
    [InlineData(3, 32, 31, 0)]
    [InlineData(6, 16, 15, 31)]
    [InlineData(8, 16, 0, 0)]
    public void A_photo_is_turned_as_its_EXIF_orientation_says(byte orientation, int width, int whiteX, int whiteY)
    {
        var (codec, pixels) = (new Platform.SkiaImageCodec(), new byte[32 * 16 * 4]);
        // Rows 8 to 15 are the upper half, so this fills an 8 x 8 block in the top left corner.
        for (var row = 8; row < 16; row++) pixels.AsSpan(row * 32 * 4, 8 * 4).Fill(255);
        var jpeg = codec.EncodeJpeg(new ImageData(32, 16, pixels), quality: 90);
        byte[] exif = [.. Convert.FromHexString("FFE100224578696600004D4D002A000000080001011200030000000100"), orientation];
        // The EXIF segment has to follow the two bytes of the JPEG's start marker, with the
        // orientation as its last value before the zero padding.
        var image = codec.Decode([.. jpeg[..2], .. exif, .. new byte[6], .. jpeg[2..]]);
        // Orientations 6 and 8 are quarter turns, which make 16 x 32 out of 32 x 16. A failed
        // decode gives null and fails here as well.
        Assert.Equal(width, image?.Width);
        // For orientation 6 the white corner moves to the top right: x 15 and y 31 at width 16
        // give pixel 511, or byte 2044. The limit is below 255 because JPEG is lossy.
        Assert.True(image?.Pixels[((whiteY * width) + whiteX) * 4] > 200);
    }

    [Fact]
    public void Png_preserves_every_pixel_including_the_colour_of_transparent_ones()
    {
        var file = stage.App.Images.EncodePng(Small());
        var back = stage.App.Images.Decode(file, "small")!;
        Assert.Equal((3, 2, "small"), (back.Width, back.Height, back.Name));
        // Premultiplied alpha on the way would show here: red 200 at alpha 64 would be reduced to
        // about 50, and the colour under alpha 0 would be lost.
        Assert.Equal(Small().Pixels, back.Pixels);
    }

    [Fact]
    public void Jpeg_is_small_and_not_flipped()
    {
        var texture = new Texture2D(256, 256);
        texture.Pixels.AsSpan().Fill(255);
        // Turns the upper half of the picture black but keeps every fourth byte, the alpha, at
        // 255.
        for (var i = texture.Pixels.Length / 2; i < texture.Pixels.Length; i++) texture.Pixels[i] = (byte)(i % 4 == 3 ? 255 : 0);
        var file = stage.App.Images.EncodeJpeg(texture);
        var back = stage.App.Images.Decode(file, "sky")!;
        Assert.True(file.Length < 4000, $"{file.Length} bytes");
        // The first pixel is at the bottom and must be white, the last one at the top and black. A
        // vertical flip would swap them.
        Assert.True(back.Pixels[0] > 250 && back.Pixels[^4] < 5);
    }

    [Fact]
    public void Single_channel_image_becomes_white_with_alpha()
    {
        var glyphs = new Texture2D(2, 1, PixelFormat.Alpha);
        // An Alpha texture has one byte per pixel, so this sets the second pixel; the first stays
        // 0.
        glyphs.Pixels[1] = 99;
        var back = stage.App.Images.Decode(stage.App.Images.EncodePng(glyphs), "glyphs")!;
        Assert.Equal([255, 255, 255, 0, 255, 255, 255, 99], back.Pixels);
    }

    [Theory]
    [InlineData("empty")]
    [InlineData("text")]
    [InlineData("cut off")]
    [InlineData("huge")]
    public void Corrupt_or_huge_image_is_rejected_before_allocating(string fault)
    {
        var file = stage.App.Images.EncodePng(new Texture2D(500, 500));
        if (fault == "empty") file = [];
        if (fault == "text") file = "not found"u8.ToArray();
        if (fault == "cut off") file = file[..(file.Length / 2)];
        // 8000 x 8000 pixels would need 256 MB, far above the limit below, while the real 500 x
        // 500 image takes 1 MB.
        if (fault == "huge") file = WithSize(file, 8000, 8000);
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Null(stage.App.Images.Decode(file, fault));
        Assert.True(GC.GetAllocatedBytesForCurrentThread() - before < 2_000_000);
        Assert.Contains(fault, Assert.Single(stage.Lines).Text);
    }

    /// <summary>
    /// Changes the array in place. Width and height are big-endian at bytes 16 and 20, and the
    /// checksum at 29 covers the 17 bytes from the chunk type on. It must be computed last, or the
    /// file would be refused for its checksum and not for its size.
    /// </summary>
    static byte[] WithSize(byte[] png, int width, int height)
    {
        BinaryPrimitives.WriteInt32BigEndian(png.AsSpan(16), width);
        BinaryPrimitives.WriteInt32BigEndian(png.AsSpan(20), height);
        BinaryPrimitives.WriteUInt32BigEndian(png.AsSpan(29), Crc(png.AsSpan(12, 17)));
        return png;
    }

    /// <summary>
    /// The CRC-32 that PNG uses, bit by bit: it starts with all bits set, shifts right with the
    /// reversed polynomial and inverts the result.
    /// </summary>
    static uint Crc(ReadOnlySpan<byte> data)
    {
        var crc = ~0u;
        foreach (var b in data)
        {
            crc ^= b;
            for (var bit = 0; bit < 8; bit++) crc = (crc & 1) != 0 ? (crc >> 1) ^ 0xEDB88320 : crc >> 1;
        }
        return ~crc;
    }

    /// <summary>
    /// The size is passed separately from the PNG, so a test can make the two disagree.
    /// </summary>
    Bundle Pack(TextureWrap wrap, int width, int height, ReadOnlySpan<byte> png)
    {
        var writer = new BundleWriter("tex");
        writer.Add("tex", "texture", TextureFormat.Write(width, height, TextureFilter.Nearest, wrap, png));
        return stage.App.Bundles.Open(writer.ToArray(), "tex")!;
    }

    [Fact]
    public void Bundle_texture_has_its_size_immediately_and_its_pixels_on_demand()
    {
        var bundle = Pack(TextureWrap.Repeat, 3, 2, stage.App.Images.EncodePng(Small()));
        var texture = (Texture2D)bundle.Load("tex")!;
        // A pending decode does not need the bundle to stay open.
        bundle.Unload();
        Assert.Equal((3, 2), (texture.Width, texture.Height));
        Assert.Equal((TextureFilter.Nearest, TextureWrap.Repeat), (texture.Filter, texture.Wrap));
        Assert.Equal(Small().Pixels, texture.Pixels);
    }

    [Fact]
    public void Texture_with_a_corrupt_image_stays_transparent()
    {
        var png = stage.App.Images.EncodePng(Small());
        // The header says 4 x 2 but the image is 3 x 2, so the texture keeps the header's size and
        // stays zero. The next case cuts the PNG short with the same effect, and the last size is
        // refused outright. Each logs one line.
        Assert.Equal(new byte[4 * 2 * 4], ((Texture2D)Pack(default, 4, 2, png).Load("tex")!).Pixels);
        Assert.Equal(new byte[3 * 2 * 4], ((Texture2D)Pack(default, 3, 2, png.AsSpan(0, 40)).Load("tex")!).Pixels);
        Assert.Null(Pack(default, 100_000, 100_000, png).Load("tex"));
        Assert.Equal(3, stage.Lines.Count);
    }
}
