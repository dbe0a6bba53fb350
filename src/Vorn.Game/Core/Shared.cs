using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Holds the singletons behind the game's static APIs: managers, caches and pools. Each is created on first use. Storage is
/// per thread: the game uses the main thread's instances, and tests running in parallel each get their own.
/// </summary>
public static class Shared
{
    static int slotCount;

    [ThreadStatic] static object?[]? objects;

    /// <exception cref="InvalidOperationException">The calling thread has no <see cref="App"/>.</exception>
    public static T Of<T>() where T : class, new()
    {
        var instances = objects;
        var slot = Slot<T>.Index;
        return instances != null && slot < instances.Length && instances[slot] is { } existing ? (T)existing : Create<T>();
    }

    /// <summary>Drops all instances, so that each is recreated on next use.</summary>
    public static void Forget() => objects = null;

    /// <summary>Drops one instance; managers call this when they are destroyed.</summary>
    public static void Forget<T>() where T : class, new()
    {
        var slot = Slot<T>.Index;
        if (slot < objects?.Length) objects[slot] = null;
    }

    static T Create<T>() where T : class, new()
    {
        // Without this check, a worker thread would get an empty twin of the main thread's instance.
        _ = App.Current;
        var created = new T();
        var slot = Slot<T>.Index;
        // The constructor may have created other singletons and resized the array.
        if (objects is null || slot >= objects.Length) Array.Resize(ref objects, Math.Max(slot + 1, slotCount));
        objects[slot] = created;
        return created;
    }

    static class Slot<T>
    {
        public static readonly int Index = Interlocked.Increment(ref slotCount) - 1;
    }
}
