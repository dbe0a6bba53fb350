/*
 * Records mono 16-bit samples between Start and Stop. SDL collects the sound in the stream
 * meanwhile, so nothing has to poll it. Call Stop only after Start has returned true; both a
 * failed Start and Stop end in Close, which undoes the successful InitSubSystem call.
 */
using SDL;
using static SDL.SDL3;

namespace Vorn.Engine.Platform.Sdl;

/// <summary>The default recording device, open only while it records. SDL resamples and buffers what it hears.</summary>
sealed unsafe class SdlMicrophone : IMicrophone
{
    SDL_AudioStream* stream;

    public bool Start()
    {
        if (!SdlAudio.InitSubSystem()) return false;
        var spec = new SDL_AudioSpec { format = SDL_AUDIO_S16, channels = 1, freq = Speech.SampleRate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, &spec, null, 0);
        if (stream != null && SDL_ResumeAudioStreamDevice(stream)) return true;
        Close();
        return false;
    }

    public short[] Stop()
    {
        SDL_PauseAudioStreamDevice(stream);
        // Flush before counting, or samples still held back for resampling would be missing from
        // the end.
        SDL_FlushAudioStream(stream);
        // SDL reports failure as -1, which becomes an empty array.
        var samples = new short[Math.Max(SDL_GetAudioStreamAvailable(stream), 0) / sizeof(short)];
        fixed (short* into = samples) _ = SDL_GetAudioStreamData(stream, (nint)into, samples.Length * sizeof(short));
        Close();
        return samples;
    }

    void Close()
    {
        SDL_DestroyAudioStream(stream);
        stream = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }
}
