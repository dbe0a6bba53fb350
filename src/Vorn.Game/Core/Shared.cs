namespace Vorn.Core;

/// <summary>
/// Holds the one object of each kind that the static faces of the game share: managers, caches, pools. Each is made on
/// first use. It belongs to the main thread; another thread, such as that of a test beside it, has objects of its own.
/// </summary>
public static class Shared
{
    static int _kinds;

    [ThreadStatic] static object?[]? _objects;

    public static T Of<T>() where T : class, new()
    {
        var objects = _objects;
        int place = Place<T>.Index;
        if (objects is not null && place < objects.Length && objects[place] is { } known) return (T)known;
        return Make<T>();
    }

    /// <summary>Drops all objects, so that the next use of each starts clean.</summary>
    public static void Forget() => _objects = null;

    /// <summary>Drops one object, as a manager does that was destroyed.</summary>
    public static void Forget<T>() where T : class, new()
    {
        int place = Place<T>.Index;
        if (place < _objects?.Length) _objects[place] = null;
    }

    static T Make<T>() where T : class, new()
    {
        var made = new T();
        int place = Place<T>.Index;
        // The constructor may have made others.
        if (_objects is null || place >= _objects.Length) Array.Resize(ref _objects, Math.Max(place + 1, _kinds));
        _objects[place] = made;
        return made;
    }

    static class Place<T>
    {
        public static readonly int Index = Interlocked.Increment(ref _kinds) - 1;
    }
}
