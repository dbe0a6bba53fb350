namespace Vorn.Core;

/// <summary>Loaded entity descriptions by path.</summary>
public static class EntityVODic
{
    const int Capacity = 256;

    static Dictionary<string, object> voDic => Shared.Of<State>().Descriptions;

    /// <summary>Empties the cache.</summary>
    public static void Init() => voDic.Clear();

    /// <summary>A path that is already present keeps its first description.</summary>
    public static void AddToDic(string path, object description) => voDic.TryAdd(path, description);

    public static object? TryGetFromDic(string path) => voDic.GetValueOrDefault(path);

    sealed class State
    {
        public Dictionary<string, object> Descriptions { get; } = new(Capacity);
    }
}
