namespace Vorn.Core;

/// <summary>
/// Holds the one object of each kind that the static faces of the game share: managers, caches, pools. Each is made on
/// first use. It belongs to the main thread; another thread, such as that of a test beside it, has objects of its own.
/// </summary>
public static class Shared
{
    static int kinds;

    [ThreadStatic] static object?[]? objects;

    public static T Of<T>() where T : class, new()
    {
        var known = objects;
        int place = Place<T>.Index;
        return known is not null && place < known.Length && known[place] is { } made ? (T)made : Make<T>();
    }

    /// <summary>Drops all objects, so that the next use of each starts clean.</summary>
    public static void Forget() => objects = null;

    /// <summary>Drops one object: whoever destroys a manager ends with this.</summary>
    public static void Forget<T>() where T : class, new()
    {
        if (objects is { } known && Place<T>.Index < known.Length) known[Place<T>.Index] = null;
    }

    static T Make<T>() where T : class, new()
    {
        var made = new T();
        int place = Place<T>.Index;
        // The constructor may have made others.
        if (objects is null || place >= objects.Length) Array.Resize(ref objects, Math.Max(place + 1, kinds));
        objects[place] = made;
        return made;
    }

    static class Place<T>
    {
        public static readonly int Index = Interlocked.Increment(ref kinds) - 1;
    }
}
