using System.Reflection;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.World.Tests;

/// <summary>What a client holds after its caches have been swept: the names of all items, by kind.</summary>
sealed class Census
{
    readonly Dictionary<string, List<string>> kinds = new()
    {
        ["actors"] = [.. ActorManager.Instance.GetAllActor().Select(static actor => $"{actor.ActData.ActorType} {actor.TypeID}")],
        ["scene objects"] = [.. App.Current.World.Roots.SelectMany(static root => Paths(root, ""))],
        ["C# message handlers"] = Names(RegisteredHandlers.Network),
        ["Lua message handlers"] = Names(RegisteredHandlers.LuaNetwork),
        ["bus handlers"] = Names(RegisteredHandlers.BusMessages),
        ["bus command handlers"] = Names(RegisteredHandlers.BusCommands),
        ["cached assets"] = [.. CachedAssets().Select(static entry => entry.ResName)],
        ["asset references"] = [.. CachedAssets().SelectMany(static entry => Enumerable.Repeat(entry.ResName, entry.RefCount))],
    };

    Census() { }

    public static Census Take(WorldStage stage, GameClient client)
    {
        // Each visit draws its weather at random. This stops only the current one, so rain left from earlier still counts.
        client.Run(static () => WeatherManger.Instance.ClearFx());
        // Destroyed objects release their assets at the end of the frame, so those go in the second sweep.
        for (var sweep = 0; sweep < 2; sweep++)
        {
            client.Run(static () => MainUpdate.Instance.ClearResAndGC());
            stage.Step();
        }
        return client.Get(static () => new Census());
    }

    /// <summary>Describes each kind that has more items than before, with the names that have become more frequent.</summary>
    public IEnumerable<string> GrowthSince(Census earlier)
    {
        foreach (var (kind, now) in kinds)
        {
            var before = earlier.kinds[kind];
            if (now.Count <= before.Count) continue;
            var added = now.ToList();
            before.ForEach(name => added.Remove(name));
            var names = added.CountBy(static name => name).Select(static pair => $"\n  {pair.Value} x {pair.Key}");
            yield return $"{kind} grew from {before.Count} to {now.Count}:{string.Concat(names)}";
        }
    }

    static IEnumerable<string> Paths(Transform node, string parent)
    {
        var path = $"{parent}/{node.Object.Name}";
        return node.Children.SelectMany(child => Paths(child, path)).Prepend(path);
    }

    static List<string> Names(List<(object Key, Delegate Handler)> handlers) =>
        handlers.ConvertAll(static entry => $"{entry.Key} {entry.Handler.Method.Name}");

    static IEnumerable<ResLoader> CachedAssets()
    {
        var labs = typeof(LoadController).GetProperty("Labs", BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(null);
        return ((List<AbstractBaseLab>)labs!)
            .SelectMany(static lab => PrivateField.Of<Dictionary<string, ResLoader>>(lab, typeof(AbstractBaseLab)).Values);
    }
}
