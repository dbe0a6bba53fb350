namespace Vorn.Core;

/// <summary>The stopped instances of one sound, oldest first. They keep their clip, so they restart without a load.</summary>
public sealed class AudioPool(string name)
{
    const int InitialCapacity = 64;

    readonly Queue<AudioInstance> aiQueue = new(InitialCapacity);

    public string typeName => name;

    internal void Add(AudioInstance instance) => aiQueue.Enqueue(instance);

    /// <summary>Returns null if the pool has no idle instance.</summary>
    internal AudioInstance? Take()
    {
        while (aiQueue.TryDequeue(out var instance))
        {
            if (!instance.IsInUsed) return instance;
        }
        return null;
    }

    internal void Destroy()
    {
        while (aiQueue.TryDequeue(out var instance)) instance.Destroy();
    }
}
