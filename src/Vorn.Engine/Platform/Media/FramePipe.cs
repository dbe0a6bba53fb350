namespace Vorn.Engine.Platform.Media;

/// <summary>
/// Reads raw frames from ffmpeg into a ring of buffers, on a thread of its own. When the ring is full the thread waits, and so
/// does ffmpeg.
/// </summary>
sealed class FramePipe : IDisposable
{
    const int RingLength = 4;

    readonly byte[][] ring = new byte[RingLength][];

    // Guards the fields below. The frames from "taken" up to "decoded" belong to the main thread, the other slots to the reader.
    readonly object gate = new();
    int decoded, taken;
    bool isClosed;
    string? error;

    public FramePipe(string[] arguments, int frameBytes) =>
        new Thread(() => Run(arguments, frameBytes)) { Name = "Video", IsBackground = true }.Start();

    /// <summary>Copies the latest decoded frame up to this index, and frees it with all before it.</summary>
    /// <inheritdoc cref="IVideo.CopyFrame"/>
    public bool CopyLatest(int index, Span<byte> pixels)
    {
        lock (gate)
        {
            if (error != null && taken == decoded) throw new InvalidDataException(error);
            var latest = Math.Min(index, decoded - 1);
            if (latest < taken) return false;
            ring[latest % RingLength].CopyTo(pixels);
            taken = latest + 1;
            Monitor.Pulse(gate);
            return true;
        }
    }

    /// <summary>Returns at once; the thread ends the process when it has read its current frame.</summary>
    public void Dispose()
    {
        lock (gate)
        {
            isClosed = true;
            Monitor.Pulse(gate);
        }
    }

    void Run(string[] arguments, int frameBytes)
    {
        try
        {
            using var ffmpeg = Ffmpeg.Convert(arguments);
            while (WaitForFreeSlot())
            {
                var frame = ring[decoded % RingLength] ??= new byte[frameBytes];
                if (ffmpeg.Output.ReadAtLeast(frame, frameBytes, throwOnEndOfStream: false) < frameBytes)
                {
                    ffmpeg.Finish();
                    if (decoded == 0) throw new InvalidDataException("it has no frames");
                    return;
                }
                lock (gate) decoded++;
            }
        }
        catch (Exception e) when (e is InvalidDataException or IOException)
        {
            lock (gate) error = e.Message;
        }
    }

    bool WaitForFreeSlot()
    {
        lock (gate)
        {
            while (!isClosed && decoded - taken == RingLength) Monitor.Wait(gate);
            return !isClosed;
        }
    }
}
