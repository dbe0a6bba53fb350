namespace Vorn.Engine.Headless;

/// <summary>Opens any file as a silent, blank video, so that playback depends on the clock alone.</summary>
/// <param name="duration">In seconds.</param>
public sealed class FakeVideoDecoder(float duration = 3) : IVideoDecoder
{
    public bool IsAvailable { get; init; } = true;

    public IVideo Open(Files files, string path) => new BlankVideo(new VideoInfo(Width: 9, Height: 16, duration, Sound: null));

    sealed class BlankVideo(VideoInfo info) : IVideo
    {
        public VideoInfo Info => info;

        public void Seek(float time) { }

        public bool CopyFrame(float time, Span<byte> pixels) => true;

        public void Dispose() { }
    }
}
