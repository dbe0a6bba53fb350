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
        var made = objects;
        var place = Place<T>.Index;
        return made != null && place < made.Length && made[place] is { } known ? (T)known : Make<T>();
    }

    /// <summary>Drops all objects, so that the next use of each starts clean.</summary>
    public static void Forget() => objects = null;

    /// <summary>Drops one object, as a manager does that was destroyed.</summary>
    public static void Forget<T>() where T : class, new()
    {
        var place = Place<T>.Index;
        if (place < objects?.Length) objects[place] = null;
    }

    static T Make<T>() where T : class, new()
    {
        var made = new T();
        var place = Place<T>.Index;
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
