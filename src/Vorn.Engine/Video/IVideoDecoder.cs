namespace Vorn.Engine;

/// <summary>Opens video files for a <see cref="VideoPlayer"/>.</summary>
public interface IVideoDecoder
{
    /// <summary>False if this machine lacks what the decoder needs.</summary>
    bool IsAvailable { get; }

    /// <summary>Reads the metadata and the sound track. Runs on a worker thread.</summary>
    /// <exception cref="InvalidDataException">The file is no video, or is broken.</exception>
    IVideo Open(Files files, string path);
}

/// <param name="Duration">In seconds.</param>
/// <param name="Sound">Null for a silent video.</param>
public sealed record VideoInfo(int Width, int Height, float Duration, AudioClip? Sound);

/// <summary>An open video, which decodes its frames ahead of the play position. Main thread only.</summary>
public interface IVideo : IDisposable
{
    VideoInfo Info { get; }

    /// <summary>Starts or restarts decoding at this time, in seconds.</summary>
    void Seek(float time);

    /// <summary>Copies the latest decoded frame that is due at this time, as RGBA with the bottom row first.</summary>
    /// <returns>False if no new frame is due or ready; never blocks.</returns>
    /// <exception cref="InvalidDataException">The video is broken at this point.</exception>
    bool CopyFrame(float time, Span<byte> pixels);
}
