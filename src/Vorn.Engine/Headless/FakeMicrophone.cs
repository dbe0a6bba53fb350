namespace Vorn.Engine.Headless;

/// <summary>Hears the given samples from the start of each recording, as the app's clock advances, and then silence.</summary>
public sealed class FakeMicrophone(short[] samples) : IMicrophone
{
    float startTime;

    public bool Start()
    {
        startTime = App.Current.Clock.RealTime;
        return true;
    }

    public short[] Stop()
    {
        var heard = new short[(int)((App.Current.Clock.RealTime - startTime) * Speech.SampleRate)];
        samples.AsSpan(0, Math.Min(samples.Length, heard.Length)).CopyTo(heard);
        return heard;
    }
}
