using System.Runtime.CompilerServices;
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>Pools weapon objects by resource name. Requests wait in a queue until their model has loaded.</summary>
public sealed class PropResManager
{
    /// <summary>The most idle copies kept per name.</summary>
    const int maxCount = 3;

    const int QueueCapacity = 256;

    readonly Dictionary<string, PropStock> propGODic = [];
    ResRequestQueue propRequestQueue = new(QueueCapacity);
    SceneObject? rootGO;

    public static PropResManager Instance => Shared.Of<PropResManager>();

    public void Init()
    {
        DestroyAllProps();
        propRequestQueue = new ResRequestQueue(QueueCapacity);
    }

    /// <summary>Looks at each waiting request once. Requests made by the callbacks wait for the next frame.</summary>
    [MethodImpl(CodePatch.Replaceable)]
    public void Update()
    {
        for (var count = propRequestQueue.Count; count > 0; count--)
        {
            var request = propRequestQueue.Dequeue();
            var stock = propGODic.GetValueOrDefault(request.ResName);
            if (stock is { HasFailed: true }) continue;
            if (GetPropByName(request.ResName, stock) is { } prop) request.CallBack?.Invoke(request.ResName, prop);
            else propRequestQueue.Enqueue(request);
        }
    }

    public void Reset() => DestroyAllProps();

    public void Destroy()
    {
        DestroyAllProps();
        Shared.Forget<PropResManager>();
    }

    /// <summary>
    /// The callback receives a parked object, which must be given back with <see cref="RecycleProp"/>. If the model fails to
    /// load, that is logged and the request is dropped; the next request for the name tries again.
    /// </summary>
    public void RequestProp(ResRequest request)
    {
        propRequestQueue.Enqueue(request);
        if (propGODic.GetValueOrDefault(request.ResName) is { HasFailed: false }) return;
        (propGODic[request.ResName] = new PropStock()).Load(request.ResName);
    }

    public void RecycleProp(string? propGOName, SceneObject? go)
    {
        if (!go.Exists() || string.IsNullOrEmpty(propGOName)) return;
        FxOnGoDataManager.Instance.RemoveFxFromGO(go);
        SetActive(go, false);
        // A name has no stock after a reset; its object would otherwise stay in the world for good.
        if (propGODic.GetValueOrDefault(propGOName) is { Idle.Count: < maxCount } stock) stock.Idle.Push(go);
        else go.Destroy();
    }

    public Transform GetRootGOTrans() => (rootGO.Exists() ? rootGO : rootGO = App.Current.World.Create("[PropRoot]")).Transform;

    static void SetActive(SceneObject go, bool show) => Parking.SetVisible(go.Transform, show);

    SceneObject? GetPropByName(string name, PropStock? stock)
    {
        if (stock?.Take() is not { } prop) return null;
        SetActive(prop, true);
        prop.Transform.SetParent(GetRootGOTrans());
        SetActive(prop, false);
        FxOnGoDataManager.Instance.ApplyFxOnGO(name, prop);
        return prop;
    }

    /// <summary>Leaves the queue and the borrowed objects alone.</summary>
    void DestroyAllProps()
    {
        foreach (var stock in propGODic.Values) stock.Destroy();
        propGODic.Clear();
    }
}
