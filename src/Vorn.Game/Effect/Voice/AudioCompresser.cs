using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Encodes floating-point samples as speech frames. The gain is not applied. Returns null without the codec.</summary>
public static class AudioCompresser // sic
{
    /// <summary>Starts a new stream.</summary>
    public static void Init()
    {
        Shared.Of<State>().encoder?.Dispose();
        Shared.Forget<State>();
    }

    /// <summary>Encodes the samples as a new stream.</summary>
    public static byte[]? Compress(float[] samples, int length, int channels, float gain)
    {
        Init();
        return CompressData(samples, length, channels, gain);
    }

    /// <summary>Encodes the samples as the next part of the current stream.</summary>
    public static byte[]? CompressData(float[] samples, int length, int channels, float gain)
    {
        var encoder = Shared.Of<State>().encoder ??= WavAmrnbTool.Codec?.CreateEncoder();
        return encoder?.Encode(AudioConverter.ToShorts(samples, length, channels, gain: 1));
    }

    sealed class State
    {
        public ISpeechEncoder? encoder;
    }
}
