using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Converts between the WAV files of voice messages and AMR-NB speech frames.</summary>
public static class WavAmrnbTool
{
    public const int channels = 1, SamplesPerSec = Speech.SampleRate, BitsPerSample = 16;

    // Offsets in the header. The data chunk is searched for after the format.
    const int ChannelsOffset = 22, RateOffset = 24, BitsOffset = 34, FormatEnd = 36, ChunkHeader = 8;

    /// <summary>Null if this machine lacks the codec, which is logged once.</summary>
    internal static ISpeechCodec? Codec
    {
        get
        {
            if (App.Current.SpeechCodec is { IsAvailable: true } codec) return codec;
            App.Current.Log.WarningOnce("Voice messages are disabled, because libopencore-amrnb is not installed.");
            return null;
        }
    }

    /// <returns>Null without the codec.</returns>
    /// <inheritdoc cref="GetWAVData"/>
    public static byte[]? GetEncodeWAVData(string path)
    {
        var samples = GetWAVData(path);
        using var encoder = Codec?.CreateEncoder();
        return encoder?.Encode(samples);
    }

    /// <exception cref="IOException">The file is missing, or ends too early.</exception>
    public static short[] GetWAVData(string path)
    {
        var file = Read(path);
        var (start, size) = FindData(file, path);
        for (var i = FormatEnd; i <= start - ChunkHeader; i++) CustomDebug.Log($"d_flag:{getString(file.AsSpan(i), 1)}");
        var length = size / sizeof(short) * sizeof(short);
        if (length < 0 || length > file.Length - start) throw EndsEarly(path);
        return MemoryMarshal.Cast<byte, short>(file.AsSpan(start, length)).ToArray();
    }

    /// <summary>Accepts any bytes. Does nothing without the codec.</summary>
    public static void DecodeAndWriteWavData(byte[] data, string path)
    {
        if (Codec is { } codec) ToWavBytes(Shorts2Bytes(codec.Decode(data)), path);
    }

    public static byte[] Shorts2Bytes(short[] samples) => MemoryMarshal.AsBytes<short>(samples).ToArray();

    /// <summary>Writes the samples as a WAV file.</summary>
    public static void ToWavBytes(byte[] bytes, string path) =>
        App.Current.Files.Write(path, WavFormat.WriteRaw(bytes, channels, SamplesPerSec));

    /// <summary>In whole seconds, by the file's own header.</summary>
    /// <inheritdoc cref="GetWAVData"/>
    public static int GetWAVDura(string path)
    {
        var file = Read(path);
        var size = FindData(file, path).Size;
        var (channelCount, bits) = (bytArrayInt(file.AsSpan(ChannelsOffset)), bytArrayInt(file.AsSpan(BitsOffset)));
        var rate = bytArray32Int(file.AsSpan(RateOffset));
        return rate == 0 || bits == 0 || channelCount == 0 ? 0 : (int)(size * 8L / rate / bits / channelCount);
    }

    public static string getString(ReadOnlySpan<byte> bytes, int count) => Encoding.Latin1.GetString(bytes[..count]);

    public static int bytArray32Int(ReadOnlySpan<byte> bytes) => BinaryPrimitives.ReadInt32LittleEndian(bytes); // sic

    /// <summary>Reads an unsigned 16-bit value.</summary>
    public static int bytArrayInt(ReadOnlySpan<byte> bytes) => bytArray32Int(composeByteArray(bytes)); // sic

    /// <summary>Widens the first two bytes to four.</summary>
    public static byte[] composeByteArray(ReadOnlySpan<byte> bytes) => [bytes[0], bytes[1], 0, 0];

    static byte[] Read(string path) => App.Current.Files.Read(path) ?? throw new FileNotFoundException($"There is no '{path}'.");

    /// <summary>The data chunk begins at the first 'd' after the format. The size is the one it states, in bytes.</summary>
    static (int Start, int Size) FindData(byte[] file, string path)
    {
        var chunk = file.Length > FormatEnd ? Array.IndexOf(file, (byte)'d', FormatEnd) : -1;
        var start = chunk + ChunkHeader;
        if (chunk < 0 || start > file.Length) throw EndsEarly(path);
        return (start, bytArray32Int(file.AsSpan(start - sizeof(int))));
    }

    static EndOfStreamException EndsEarly(string path) => new($"'{path}' ends too early.");
}
