using Vorn.Engine;

namespace Vorn.Packing;

/// <summary>What sounds and music share: a key, a room and a peak level, and the steps from the dry signal to a clip.</summary>
abstract class Recording
{
    /// <summary>In Hz. Removes DC and rumble, which only use up headroom.</summary>
    const float LowCut = 35;

    Room room;
    float peakDecibels = -6;

    protected Scale Scale { get; private set; } = Scale.Default;

    /// <summary>In seconds, without the room's tail.</summary>
    protected abstract float Length { get; }

    public void Read(Statement definition)
    {
        foreach (var statement in definition.Children)
        {
            var words = statement.Arguments();
            switch (statement.Keyword)
            {
                case "key": Scale = Scale.Read(words); break;
                case "room": room = new Room(words.Number(0, 2), words.Number(0.05f, 10)); break;
                case "peak": peakDecibels = words.Number(-60, -1); break;
                default: Read(statement, words); break;
            }
            words.ExpectEnd();
        }
        if (Length == 0) throw definition.Error("This is silent: it has nothing to play.");
    }

    public byte[] RenderFile()
    {
        // A fixed seed keeps the packer's output the same from run to run.
        var signal = RenderDry(new Random(1));
        Array.Resize(ref signal, signal.Length + Signal.Samples(room.Seconds));
        Signal.HighPass(signal, LowCut);
        room.Apply(signal);
        signal = Finish(signal);
        var gain = MathF.Pow(10, peakDecibels / 20) / Math.Max(Signal.Peak(signal), float.Epsilon);
        return Encode(Array.ConvertAll(signal, sample => Pcm.FromFloat(sample * gain)));
    }

    protected abstract void Read(Statement statement, WordReader words);

    /// <summary>Returns at least <see cref="Length"/> seconds.</summary>
    protected abstract float[] RenderDry(Random random);

    /// <summary>Deals with the tail: the part of the signal that rings on after its end.</summary>
    protected abstract float[] Finish(float[] signal);

    protected abstract byte[] Encode(short[] samples);
}
