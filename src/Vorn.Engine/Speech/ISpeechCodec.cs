namespace Vorn.Engine;

/// <summary>The format of voice messages: AMR-NB at 5.15 kbit/s, as bare frames without a file header.</summary>
public static class Speech
{
    public const int SampleRate = 8000;

    /// <summary>A frame is 20 ms.</summary>
    public const int FrameSamples = 160, FrameBytes = 14;
}

public interface ISpeechCodec
{
    /// <summary>False if this machine lacks the codec; the other members must then not be used.</summary>
    bool IsAvailable { get; }

    ISpeechEncoder CreateEncoder();

    /// <summary>
    /// Decodes any bytes with a fresh state. Each frame counts as good speech whatever its first byte says, and a short last
    /// frame is padded with zeros.
    /// </summary>
    short[] Decode(ReadOnlySpan<byte> frames);
}

/// <summary>Keeps its state from call to call, so that a stream can be encoded in parts.</summary>
public interface ISpeechEncoder : IDisposable
{
    /// <summary>Pads the last frame with silence.</summary>
    byte[] Encode(ReadOnlySpan<short> samples);
}
