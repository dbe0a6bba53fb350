using SDL;
using static SDL.SDL3;

namespace Vorn.Engine.Platform.Sdl;

/// <summary>
/// Plays the mix on the default sound device. A thread keeps SDL's queue filled a little ahead. Mixing in SDL's callback would
/// have less latency, but every garbage collection would suspend the callback and be heard as a gap.
/// </summary>
sealed unsafe class SdlAudio : IAudioOutput
{
    /// <summary>How much is queued beyond one device buffer: 35 ms, the longest pause that goes unheard.</summary>
    const int ReserveFrames = 7 * AudioMixer.BlockFrames;

    const int FrameBytes = AudioMixer.Channels * sizeof(float), PollMilliseconds = 4;

    readonly SDL_AudioStream* stream;
    Thread? feeder;
    volatile bool closing;

    SdlAudio(SDL_AudioStream* stream) => this.stream = stream;

    /// <summary>Returns null if there is no sound device.</summary>
    public static SdlAudio? Open()
    {
        if (!InitSubSystem()) return null;
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "512"u8);
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = AudioMixer.Channels, freq = AudioMixer.SampleRate };
        var stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &spec, null, 0);
        if (stream != null) return new SdlAudio(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        return null;
    }

    /// <summary>SDL counts these calls; each successful one needs its own SDL_QuitSubSystem.</summary>
    public static bool InitSubSystem() => !LacksSoundSystem() && SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);

    public void Update(AudioMixer mixer, float seconds)
    {
        if (feeder == null) StartFeeder(mixer);
    }

    public void Dispose()
    {
        closing = true;
        feeder?.Join();
        SDL_DestroyAudioStream(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>On a Linux machine with no sound card or server, probing ALSA would fill the terminal with its errors.</summary>
    static bool LacksSoundSystem()
    {
        var runtime = Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR");
        return OperatingSystem.IsLinux() && SDL_GetHint(SDL_HINT_AUDIO_DRIVER) == null
            && Environment.GetEnvironmentVariable("PULSE_SERVER") == null
            && !new[] { "/dev/snd", $"{runtime}/pulse", $"{runtime}/pipewire-0" }.Any(Path.Exists);
    }

    void StartFeeder(AudioMixer mixer)
    {
        feeder = new Thread(() => Feed(mixer)) { Name = "Audio", IsBackground = true, Priority = ThreadPriority.Highest };
        feeder.Start();
    }

    void Feed(AudioMixer mixer)
    {
        var block = stackalloc float[AudioMixer.BlockLength];
        SDL_ResumeAudioStreamDevice(stream);
        for (; !closing; Thread.Sleep(PollMilliseconds))
        {
            var missing = DeviceFrames() + ReserveFrames - (SDL_GetAudioStreamQueued(stream) / FrameBytes);
            for (; missing > 0; missing -= AudioMixer.BlockFrames)
            {
                mixer.Render(new Span<float>(block, AudioMixer.BlockLength));
                SDL_PutAudioStreamData(stream, (nint)block, AudioMixer.BlockFrames * FrameBytes);
            }
        }
    }

    /// <summary>The device's buffer size at the mixer's rate. It changes when the user switches to another device.</summary>
    int DeviceFrames()
    {
        SDL_AudioSpec spec;
        int frames;
        var isKnown = SDL_GetAudioDeviceFormat(SDL_GetAudioStreamDevice(stream), &spec, &frames) && spec.freq > 0;
        return isKnown ? frames * AudioMixer.SampleRate / spec.freq : 0;
    }
}
