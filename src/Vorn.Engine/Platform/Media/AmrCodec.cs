/*
 * Converts between 16-bit samples and fixed-size AMR-NB frames through native calls. Decoding is
 * one self-contained call that creates, uses and frees its own native state, while an encoder
 * object keeps its state across calls until it is disposed. Both directions round a partial last
 * frame up and pad it with zeros.
 */
using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Vorn.Engine.Platform.Media;

/// <summary>AMR-NB through the system's opencore-amr library.</summary>
public sealed partial class AmrCodec : ISpeechCodec
{
    const string Library = "libopencore-amrnb.so.0";
    const int Mode515 = 1;

    /// <summary>Frame type 1 with the quality bit. The decoder reads as many bytes as this first byte promises.</summary>
    const byte GoodFrame = 0x0C;

    /// <summary>The frame size of the fastest mode, which bounds what the encoder can write.</summary>
    const int MaxFrameBytes = 32;

    public bool IsAvailable => NativeLibrary.TryLoad(Library, out _);

    public ISpeechEncoder CreateEncoder() => new Encoder();

    public short[] Decode(ReadOnlySpan<byte> frames)
    {
        // A cut-off last frame still counts, so the result is always a whole number of frames;
        // empty input gives an empty array.
        var count = FrameCount(frames.Length, Speech.FrameBytes);
        var samples = new short[count * Speech.FrameSamples];
        Span<byte> frame = stackalloc byte[Speech.FrameBytes];
        // One state serves all frames in order, since the codec predicts each frame from those
        // before it.
        var state = Decoder_Interface_init();
        for (var i = 0; i < count; i++)
        {
            CopyPadded(frames[(i * Speech.FrameBytes)..], frame);
            // Replaces whatever header came in, so the decoder takes the same number of bytes from
            // each frame and stays within the buffer.
            frame[0] = GoodFrame;
            Decoder_Interface_Decode(state, frame, samples.AsSpan(i * Speech.FrameSamples), isBadFrame: 0);
        }
        Decoder_Interface_exit(state);
        return samples;
    }

    /// <summary>
    /// Rounds up: with frames of 32, a length of 33 gives (33 + 31) / 32 = 2, and 0 gives 0.
    /// </summary>
    static int FrameCount(int length, int frameLength) => (length + frameLength - 1) / frameLength;

    static void CopyPadded<T>(ReadOnlySpan<T> rest, Span<T> frame)
    {
        // Clearing first removes the previous frame's data behind a short rest.
        frame.Clear();
        rest[..Math.Min(rest.Length, frame.Length)].CopyTo(frame);
    }

    [LibraryImport(Library)]
    private static partial nint Encoder_Interface_init(int discontinuous);

    /// <remarks>Overwrites the samples.</remarks>
    [LibraryImport(Library)]
    private static partial int Encoder_Interface_Encode(
        Encoder state, int mode, Span<short> samples, Span<byte> frame, int force);

    [LibraryImport(Library)]
    private static partial void Encoder_Interface_exit(nint state);

    [LibraryImport(Library)]
    private static partial nint Decoder_Interface_init();

    [LibraryImport(Library)]
    private static partial void Decoder_Interface_Decode(
        nint state, ReadOnlySpan<byte> frame, Span<short> samples, int isBadFrame);

    [LibraryImport(Library)]
    private static partial void Decoder_Interface_exit(nint state);

    /// <summary>
    /// As a safe handle, it can be passed to the native call directly, which keeps the state from
    /// being released during encoding.
    /// </summary>
    sealed class Encoder : SafeHandleZeroOrMinusOneIsInvalid, ISpeechEncoder
    {
        public Encoder() : base(ownsHandle: true) => SetHandle(Encoder_Interface_init(discontinuous: 0));

        /// <summary>
        /// A partial frame is padded with silence, so only the last call of a recording should pass
        /// one.
        /// </summary>
        public byte[] Encode(ReadOnlySpan<short> samples)
        {
            var count = FrameCount(samples.Length, Speech.FrameSamples);
            var frames = new byte[count * Speech.FrameBytes];
            Span<short> input = stackalloc short[Speech.FrameSamples];
            Span<byte> output = stackalloc byte[MaxFrameBytes];
            for (var i = 0; i < count; i++)
            {
                // Refilled on each pass, because the native encoder overwrites its input and the
                // caller's samples are read-only.
                CopyPadded(samples[(i * Speech.FrameSamples)..], input);
                var length = Encoder_Interface_Encode(this, Mode515, input, output, force: 0);
                output[..length].CopyTo(frames.AsSpan(i * Speech.FrameBytes, Speech.FrameBytes));
            }
            return frames;
        }

        protected override bool ReleaseHandle()
        {
            Encoder_Interface_exit(handle);
            return true;
        }
    }
}
