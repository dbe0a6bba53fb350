using Vorn.Engine;

namespace Vorn.Core;

public enum LoadFactoryType
{
    Dup,
    Scene,
    Player,
}

/// <summary>Loads the parts of a map concurrently and reports their overall progress.</summary>
public sealed class LoadFactoryManager
{
    readonly AbstractLoadFactory?[] factoryDict = new AbstractLoadFactory?[3];

    /// <summary>Indexed by <see cref="LoadFactoryType"/>.</summary>
    readonly Func<AbstractLoadFactory>[] constructors =
        [static () => new DupLoadFactory(), static () => new SceneLoadFactory(), static () => new PlayerLoadFactory()];

    public static LoadFactoryManager Instance => Shared.Of<LoadFactoryManager>();

    /// <summary>Seconds the loading bar takes to fill; 0 uses the loading screen's default. Nothing sets it yet.</summary>
    public float LastTime { get; set; }

    internal IEnumerable<AbstractLoadFactory> ActiveFactories => factoryDict.OfType<AbstractLoadFactory>();

    /// <inheritdoc cref="AbstractLoadFactory.Failure"/>
    internal string? Failure =>
        ActiveFactories.Select(static factory => factory.Failure).FirstOrDefault(static why => why != null);

    public void AddLoadFactoryMember(LoadFactoryType factoryType)
    {
        if (!Enum.IsDefined(factoryType)) return;
        ref var slot = ref factoryDict[(int)factoryType];
        if (slot == null) slot = constructors[(int)factoryType]();
        else App.Current.Log.Error("[加载工厂] 上一个场景尚未退出!");
    }

    public void LoadRes()
    {
        foreach (var factory in ActiveFactories) factory.StartDownloadRes();
    }

    /// <summary>Returns the average progress, from 0 to 1.</summary>
    public float OnProgress() => ActiveFactories.Select(static factory => factory.Percent).DefaultIfEmpty(1).Average();

    public void OnReenter() => factoryDict[(int)LoadFactoryType.Player]?.Reset();

    public void OnExit(string reason)
    {
        for (var slot = 0; slot < factoryDict.Length; slot++)
        {
            factoryDict[slot]?.Destroy(reason);
            factoryDict[slot] = null;
        }
    }

    /// <summary>Replaces the factory that later maps get for a part.</summary>
    internal void Use(LoadFactoryType type, Func<AbstractLoadFactory> create) => constructors[(int)type] = create;
}
