using System.Buffers.Binary;

namespace Vorn.Engine;

/// <summary>
/// A texture in a bundle: width and height as 32-bit numbers, filter and wrap as bytes, then a PNG or JPEG. So the size is
/// known before the picture is read.
/// </summary>
public static class TextureFormat
{
    const int HeadLength = 10;

    public static byte[] Write(int width, int height, TextureFilter filter, TextureWrap wrap, ReadOnlySpan<byte> picture)
    {
        var data = new byte[HeadLength + picture.Length];
        BinaryPrimitives.WriteInt32LittleEndian(data, width);
        BinaryPrimitives.WriteInt32LittleEndian(data.AsSpan(4), height);
        data[8] = (byte)filter;
        data[9] = (byte)wrap;
        picture.CopyTo(data.AsSpan(HeadLength));
        return data;
    }

    internal static Texture2D Read(AssetInput input)
    {
        var head = input.Read(0, HeadLength);
        var width = BinaryPrimitives.ReadInt32LittleEndian(head);
        var height = BinaryPrimitives.ReadInt32LittleEndian(head.AsSpan(4));
        if (!Picture.Allows(width, height)) throw new InvalidDataException($"{width} x {height} pixels are not allowed");
        var (pictures, name, length) = (input.App.Pictures, input.Name, input.Length - HeadLength);
        var pixels = input.ReadLater(HeadLength, length, file => pictures.DecodeOrClear(file, width, height, name));
        var texture = Texture2D.Loading(width, height, pixels);
        texture.Filter = (TextureFilter)head[8];
        texture.Wrap = (TextureWrap)head[9];
        return texture;
    }
}
