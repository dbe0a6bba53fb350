namespace Vorn.Engine;

/// <summary>Records mono 16-bit samples at <see cref="Speech.SampleRate"/>. Main thread only.</summary>
public interface IMicrophone
{
    /// <returns>False if there is no recording device.</returns>
    bool Start();

    /// <summary>Releases the device, and returns what it has recorded since <see cref="Start"/>.</summary>
    short[] Stop();
}
