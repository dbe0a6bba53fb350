using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Pending texts, which are released at a fixed rate. When the queue is full, the oldest text is dropped.</summary>
/// <param name="interval">Minimum seconds between two texts.</param>
sealed class TextQueue(float interval)
{
    readonly Queue<string?> texts = new();
    float lastCastTime = float.NegativeInfinity;

    public void Add(string? text)
    {
        if (texts.Count > Config.maxQueueTextLength) texts.Dequeue();
        texts.Enqueue(text);
    }

    public bool TryTake(out string? text)
    {
        var now = App.Current.Clock.Time;
        text = null;
        if (now - lastCastTime < interval || !texts.TryDequeue(out text)) return false;
        lastCastTime = now;
        return true;
    }

    public bool Contains(string text) => texts.Contains(text);

    public void Clear() => texts.Clear();
}
