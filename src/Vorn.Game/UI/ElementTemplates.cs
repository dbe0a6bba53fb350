using Vorn.Core;
using Vorn.Engine;

namespace Vorn.UI;

/// <summary>Loads the templates that elements are instantiated from, keyed by element type.</summary>
sealed class ElementTemplates
{
    readonly Dictionary<string, SceneObject> elemPrefabDict = [];
    AssetLeases? style;
    bool isRequested;
    int pendingCount;

    /// <summary>
    /// True once every template has loaded or failed. Panels wait for this, because an element created without its template
    /// never gets its graphics.
    /// </summary>
    public bool IsLoaded => isRequested && pendingCount == 0;

    public bool IsEmpty => elemPrefabDict.Count == 0;

    public SceneObject? Find(string name) => elemPrefabDict.GetValueOrDefault(name);

    /// <summary>Can be called again after a content update to load new templates and retry failed ones.</summary>
    public void Load()
    {
        isRequested = true;
        Request<StyleContent>(ScriptableObjLab.Instance, PathManager.UIStyleConfigPath("style"), null, OnUIStyleLoaded);
    }

    public void Release() => style?.Release();

    static DependenceInfo SharedDependencies(StyleContent content)
    {
        var dependencies = new DependenceInfo();
        dependencies.SetUIInfo(new UIAndDependRes
        {
            preafabName = content.styleContentList[0],
            depMatPaths = content.depMatPaths,
            depTexPaths = content.depTexturePaths,
            depShaderPaths = content.depShaderPaths,
            fontPaths = content.fontsPaths,
        });
        return dependencies;
    }

    /// <param name="loaded">Receives the asset and the reference to it.</param>
    void Request<T>(AbstractBaseLab lab, string path, DependenceInfo? dependencies, Action<T, AssetLeases> loaded)
    {
        pendingCount++;
        // Quiet, because the content update may still bring the file.
        var lease = new AssetLeases(failed: () => pendingCount--) { IsQuiet = true };
        lease.Request<T>(lab, path, asset =>
        {
            pendingCount--;
            loaded(asset, lease);
        }, dependencies);
    }

    void OnUIStyleLoaded(StyleContent content, AssetLeases lease)
    {
        style?.Release();
        style = lease;
        foreach (var (index, name) in content.styleContentList.Index())
        {
            var dependencies = index == 0 ? SharedDependencies(content) : null;
            Request<SceneObject>(UIComplLab.Instance, PathManager.UIStylePrefabPath(name), dependencies, OnElemPrefabLoaded);

            void OnElemPrefabLoaded(SceneObject template, AssetLeases reference)
            {
                if (!elemPrefabDict.TryAdd(name, template)) reference.Release();
            }
        }
    }
}
