using Vorn.Engine;

namespace Vorn.Core;

public enum LoadFactoryType
{
    Dup,
    Scene,
    Player,
}

/// <summary>Loads the parts of a map side by side and tells how far all of it is.</summary>
public sealed class LoadFactoryManager
{
    readonly AbstractLoadFactory?[] factoryDict = new AbstractLoadFactory?[3];

    public static LoadFactoryManager Instance => Shared.Of<LoadFactoryManager>();

    /// <summary>Seconds that the loading screen's bar takes. Nobody sets it yet; 0 leaves it to the screen.</summary>
    public float LastTime { get; set; }

    internal IEnumerable<AbstractLoadFactory> Present => factoryDict.OfType<AbstractLoadFactory>();

    public void AddLoadFactoryMember(LoadFactoryType factoryType)
    {
        if (factoryType == LoadFactoryType.Dup) Add(factoryType, static () => new DupLoadFactory());
        if (factoryType == LoadFactoryType.Scene) Add(factoryType, static () => new SceneLoadFactory());
        if (factoryType == LoadFactoryType.Player) Add(factoryType, static () => new PlayerLoadFactory());
    }

    public void LoadRes()
    {
        foreach (var factory in Present) factory.StartDownloadRes();
    }

    /// <summary>From 0 to 1.</summary>
    public float OnProgress() => Present.Select(static factory => factory.Percent).DefaultIfEmpty(1).Average();

    public void OnReenter() => factoryDict[(int)LoadFactoryType.Player]?.Reset();

    public void OnExit(string reason)
    {
        for (var slot = 0; slot < factoryDict.Length; slot++)
        {
            factoryDict[slot]?.Destroy(reason);
            factoryDict[slot] = null;
        }
    }

    internal void Add(LoadFactoryType type, Func<AbstractLoadFactory> make)
    {
        ref var slot = ref factoryDict[(int)type];
        if (slot == null) slot = make();
        else App.Current.Log.Error("[加载工厂] 上一个场景尚未退出!");
    }
}
