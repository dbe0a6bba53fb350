using Vorn.Engine;

namespace Vorn.Core;

/// <summary>The combined mesh and the materials of one list of parts, shared by every model that wears that list.</summary>
public sealed class SkinInActor
{
    readonly List<BaseDelegate> resLoadedCallBack = [];
    readonly PartOfSkinState[] stateArray;
    readonly AssetLeases assets;
    bool isDestroyed;

    /// <param name="cb">The first user's callback; see <see cref="AddRef"/>.</param>
    public SkinInActor(string[] partNameArray, BaseDelegate cb)
    {
        PartNameArray = partNameArray;
        assets = new AssetLeases(Fail);
        stateArray = Array.ConvertAll(partNameArray, static name => new PartOfSkinState(name));
        resLoadedCallBack.Add(cb);
    }

    /// <summary>The skin has no users.</summary>
    public bool IsRecycled { get; private set; }

    /// <summary>Game time in seconds at which the last user left.</summary>
    public float RecycledTime { get; private set; }

    public int RefCount { get; private set; } = 1;

    public string[] PartNameArray { get; }

    public bool IsAllReady { get; private set; }

    public Mesh? CombinedMesh { get; private set; }

    /// <summary>One material per part, or a single one if the submeshes were merged.</summary>
    public Material?[]? MatArray { get; private set; }

    /// <summary>The skin will never be ready.</summary>
    internal bool HasFailed { get; private set; }

    public void ToLoadRes()
    {
        foreach (var state in stateArray)
        {
            assets.Request<PartAsset>(ScriptableObjLab.Instance, state.ResPath, asset => OnPartConfigLoaded(state, asset));
        }
    }

    /// <param name="cb">Called once, when the skin is ready or has failed; inside this call if that has happened already.</param>
    public void AddRef(BaseDelegate cb)
    {
        RefCount++;
        IsRecycled = false;
        if (IsAllReady || HasFailed) cb();
        else resLoadedCallBack.Add(cb);
    }

    public void MinusRef(BaseDelegate cb)
    {
        if (--RefCount <= 0)
        {
            IsRecycled = true;
            RecycledTime = App.Current.Clock.Time;
        }
        resLoadedCallBack.Remove(cb);
    }

    public bool IsSame(string[]? parts) => parts != null && parts.SequenceEqual(PartNameArray);

    public void Destroy()
    {
        if (isDestroyed) return;
        isDestroyed = true;
        HasFailed = !IsAllReady;
        MatArray = null;
        resLoadedCallBack.Clear();
        ReleaseAssets();
        CombinedMesh?.Destroy();
    }

    /// <summary>Textures are compared by name. Materials without a main texture go with any other.</summary>
    static bool CanCombineMesh(Material?[] materials) =>
        materials.Select(static material => material?.MainTexture?.Name).OfType<string>().Distinct().Count() <= 1;

    void OnPartConfigLoaded(PartOfSkinState state, PartAsset asset)
    {
        state.PartOfSkin = new PartOfSkin(state.ResPath, asset.meshName, asset.matName, OnPartLoaded);
        state.PartOfSkin.ReqRes();
    }

    void OnPartLoaded()
    {
        if (stateArray.Any(static state => state.PartOfSkin is { HasFailed: true }))
        {
            Fail();
        }
        else if (stateArray.All(static state => state.PartOfSkin?.IsPartAllFinish() == true))
        {
            CombineMesh();
            IsAllReady = true;
            NotifyUsers();
        }
    }

    void CombineMesh()
    {
        var materials = Array.ConvertAll(stateArray, static state => state.PartOfSkin!.Material);
        var merge = CanCombineMesh(materials);
        CombinedMesh = Mesh.Combine(Array.ConvertAll(stateArray, static state => state.PartOfSkin!.CombineInstance!), merge);
        MatArray = merge ? materials[..1] : materials;
    }

    void Fail()
    {
        HasFailed = true;
        ReleaseAssets();
        NotifyUsers();
    }

    void ReleaseAssets()
    {
        assets.Release();
        foreach (var state in stateArray) state.PartOfSkin?.Destroy();
    }

    /// <summary>One at a time: a user's callback can make another user leave.</summary>
    void NotifyUsers()
    {
        while (resLoadedCallBack is [var callBack, ..])
        {
            resLoadedCallBack.RemoveAt(0);
            App.Current.Guard(callBack.Invoke);
        }
    }

    sealed class PartOfSkinState(string partName)
    {
        public string ResPath { get; } = PathManager.ActorPartNameToPartRelatePath(partName);

        /// <summary>Null until the part's record has loaded.</summary>
        public PartOfSkin? PartOfSkin { get; set; }
    }
}
