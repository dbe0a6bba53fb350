using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Loads the templates that elements are instantiated from, keyed by element type.</summary>
sealed class ElementTemplates
{
    readonly string stylePath = PathManager.UIStyleConfigPath("style");
    readonly Dictionary<string, SceneObject?> elemPrefabDict = [];
    readonly List<PendingLoad> pendingLoads = [];
    bool isRequested, holdsStyle;

    /// <summary>
    /// True once every template has loaded or failed. Panels wait for this, because an element created without its template
    /// never gets its graphics.
    /// </summary>
    public bool IsLoaded
    {
        get
        {
            // The caches do not call back on failure, so poll for failed loads.
            pendingLoads.RemoveAll(static load => load.HasFailed);
            return isRequested && pendingLoads.Count == 0;
        }
    }

    public bool IsEmpty => elemPrefabDict.Count == 0;

    public SceneObject? Find(string name) => elemPrefabDict.GetValueOrDefault(name);

    /// <summary>Can be called again after a content update to load new templates and retry failed ones.</summary>
    public void Load()
    {
        isRequested = true;
        Request(ScriptableObjLab.Instance, stylePath, OnUIStyleLoaded);
    }

    public void Release()
    {
        if (holdsStyle) ScriptableObjLab.Instance.RemoveResRef(stylePath);
    }

    void Request(AbstractBaseLab lab, string path, LoadResFinishDelegate onLoaded, UIAndDependRes? dependencies = null)
    {
        var pending = new PendingLoad(lab, path, dependencies?.depShaderPaths ?? []);
        pendingLoads.Add(pending);
        DependenceInfo? depInfo = null;
        if (dependencies != null) (depInfo = new DependenceInfo()).SetUIInfo(dependencies);
        lab.RequestWithRetry(path, (name, asset) =>
        {
            pendingLoads.Remove(pending);
            onLoaded(name, asset);
        }, depInfo);
    }

    void OnUIStyleLoaded(string path, object? content)
    {
        if (holdsStyle) ScriptableObjLab.Instance.RemoveResRef(path);
        holdsStyle = true;
        if (content is not StyleContent style) return;
        for (var i = 0; i < style.styleContentList.Count; i++)
        {
            var name = style.styleContentList[i];
            // The shared dependencies are loaded with the first template.
            var dependencies = i > 0 ? null : new UIAndDependRes
            {
                preafabName = name,
                depMatPaths = style.depMatPaths,
                depTexPaths = style.depTexturePaths,
                depShaderPaths = style.depShaderPaths,
                fontPaths = style.fontsPaths,
            };
            Request(UIComplLab.Instance, PathManager.UIStylePrefabPath(name), OnElemPrefabLoaded, dependencies);
        }
    }

    void OnElemPrefabLoaded(string path, object? obj)
    {
        if (obj == null) return;
        var name = Path.GetFileNameWithoutExtension(path);
        if (!elemPrefabDict.TryAdd(name, obj as SceneObject)) UIComplLab.Instance.RemoveResRef(path);
    }

    sealed record PendingLoad(AbstractBaseLab Lab, string Path, string[] Shaders)
    {
        public bool HasFailed => Lab.HasFailed(Path) || Array.Exists(Shaders, ShaderLab.Instance.HasFailed);
    }
}
