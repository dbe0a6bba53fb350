using System.Runtime.InteropServices;

namespace Vorn.Engine;

/// <summary>Records a voice message into the persistent file "res/msc/NAME.wav", as raw samples without a header.</summary>
sealed class VoiceRecorder(App app, IMicrophone? microphone) : IDisposable
{
    /// <summary>Null while nothing is being recorded.</summary>
    string? name;

    /// <summary>Discards a recording that is still running.</summary>
    /// <returns>False if there is no microphone.</returns>
    /// <exception cref="ArgumentException">The name is not a plain file name.</exception>
    public bool Start(string voice)
    {
        if (!FileName.IsPlain(voice)) throw new ArgumentException($"'{voice}' is not a plain file name");
        Dispose();
        if (microphone?.Start() == true) name = voice;
        else app.Log.WarningOnce("Voice messages can't be recorded, because there is no microphone.");
        return name != null;
    }

    /// <summary>Writes the file and returns its voice's name; null if nothing was being recorded.</summary>
    public string? Stop()
    {
        if (name is not { } voice) return null;
        name = null;
        app.Files.Write($"{app.Files.PersistentPath}/res/msc/{voice}.wav", MemoryMarshal.AsBytes<short>(microphone!.Stop()));
        return voice;
    }

    public void Dispose()
    {
        if (name != null) microphone!.Stop();
        name = null;
    }
}
