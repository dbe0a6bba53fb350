using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>The templates that elements are copied from, by the types that descriptions name.</summary>
sealed class ElementTemplates
{
    readonly string stylePath = PathManager.UIStyleConfigPath("style");
    readonly Dictionary<string, SceneObject?> elemPrefabDict = [];
    readonly List<Awaited> awaited = [];
    bool isAsked, holdsStyle;

    /// <summary>
    /// All are there that can be loaded. An element that is made without its template stays bare for ever, so panels wait for
    /// this.
    /// </summary>
    public bool AreThere
    {
        get
        {
            // The caches don't tell when something can't be loaded.
            awaited.RemoveAll(static one => one.HasFailed);
            return isAsked && awaited.Count == 0;
        }
    }

    public bool IsEmpty => elemPrefabDict.Count == 0;

    public SceneObject? Find(string name) => elemPrefabDict.GetValueOrDefault(name);

    /// <summary>May be called again when more may have arrived.</summary>
    public void Load()
    {
        isAsked = true;
        Request(ScriptableObjLab.Instance, stylePath, OnUIStyleLoaded);
    }

    public void Release()
    {
        if (holdsStyle) ScriptableObjLab.Instance.RemoveResRef(stylePath);
    }

    void Request(AbstractBaseLab lab, string path, LoadResFinishDelegate onLoaded, UIAndDependRes? needs = null)
    {
        var wish = new Awaited(lab, path, needs?.depShaderPaths ?? []);
        awaited.Add(wish);
        DependenceInfo? depInfo = null;
        if (needs != null) (depInfo = new DependenceInfo()).SetUIInfo(needs);
        lab.RequestAnew(path, (name, asset) =>
        {
            awaited.Remove(wish);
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
            // The first one brings along what all of them need.
            var needs = i > 0 ? null : new UIAndDependRes
            {
                preafabName = name,
                depMatPaths = style.depMatPaths,
                depTexPaths = style.depTexturePaths,
                depShaderPaths = style.depShaderPaths,
                fontPaths = style.fontsPaths,
            };
            Request(UIComplLab.Instance, PathManager.UIStylePrefabPath(name), OnElemPrefabLoaded, needs);
        }
    }

    void OnElemPrefabLoaded(string path, object? obj)
    {
        if (obj == null) return;
        var name = Path.GetFileNameWithoutExtension(path);
        if (!elemPrefabDict.TryAdd(name, obj as SceneObject)) UIComplLab.Instance.RemoveResRef(path);
    }

    sealed record Awaited(AbstractBaseLab Lab, string Path, string[] Shaders)
    {
        public bool HasFailed => Lab.HasFailed(Path) || Array.Exists(Shaders, ShaderLab.Instance.HasFailed);
    }
}
