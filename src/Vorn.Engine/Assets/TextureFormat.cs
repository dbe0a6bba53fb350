using System.Buffers.Binary;

namespace Vorn.Engine;

/// <summary>
/// The bundle format of a texture: width and height as 32-bit integers, filter and wrap mode as bytes, then a PNG or JPEG
/// file. The header makes the size available before the image is decoded.
/// </summary>
public static class TextureFormat
{
    const int HeaderLength = 10;

    public static byte[] Write(int width, int height, TextureFilter filter, TextureWrap wrap, ReadOnlySpan<byte> imageFile)
    {
        var data = new byte[HeaderLength + imageFile.Length];
        BinaryPrimitives.WriteInt32LittleEndian(data, width);
        BinaryPrimitives.WriteInt32LittleEndian(data.AsSpan(4), height);
        data[8] = (byte)filter;
        data[9] = (byte)wrap;
        imageFile.CopyTo(data.AsSpan(HeaderLength));
        return data;
    }

    internal static Texture2D Read(AssetInput input)
    {
        var header = input.Read(0, HeaderLength);
        var width = BinaryPrimitives.ReadInt32LittleEndian(header);
        var height = BinaryPrimitives.ReadInt32LittleEndian(header.AsSpan(4));
        if (!ImageData.IsValidSize(width, height)) throw new InvalidDataException($"{width} x {height} pixels are not allowed");
        var (images, name, length) = (input.App.Images, input.Name, input.Length - HeaderLength);
        var pixels = input.ReadInBackground(HeaderLength, length, file => images.DecodeOrClear(file, width, height, name));
        var texture = Texture2D.FromTask(width, height, pixels);
        texture.Filter = (TextureFilter)header[8];
        texture.Wrap = (TextureWrap)header[9];
        return texture;
    }
}
