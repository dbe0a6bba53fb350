using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Loads the templates of one scene and counts the loads for the loading bar. A template that cannot be loaded counts as ended:
/// the scene is shown without its objects.
/// </summary>
/// <param name="findRow">Returns a template's bundles, or logs an error and returns a row without a path.</param>
sealed class SceneTemplates(Func<string, PrefabAndDependRes> findRow)
{
    /// <summary>The templates that the scene's records don't describe.</summary>
    readonly HashSet<string> unknown = [];

    public int Started { get; set; }

    public int Ended { get; set; }

    /// <summary>Returns null, and never calls back, for a template that is unknown or has just failed to load.</summary>
    /// <param name="loaded">Runs inside this call if the template is cached.</param>
    public AssetLeases? Request(string name, Action<SceneObject> loaded)
    {
        if (unknown.Contains(name)) return null;
        var row = findRow(name);
        if (string.IsNullOrEmpty(row.prefabPath))
        {
            unknown.Add(name);
            return null;
        }
        Started++;
        if (PrefabLab.Instance.HasJustFailed(row.prefabPath))
        {
            Ended++;
            return null;
        }
        var dependencies = new DependenceInfo();
        dependencies.SetPrefabInfo(row);
        var lease = new AssetLeases(failed: () => Ended++, LogFailure);
        lease.Request<SceneObject>(PrefabLab.Instance, row.prefabPath, OnLoaded, dependencies);
        return lease;

        void OnLoaded(SceneObject template)
        {
            Ended++;
            loaded(template);
        }

        void LogFailure(string bundle) =>
            CustomDebug.LogError($"The scene object '{name}' is left out: '{bundle}' is missing or broken.");
    }
}
