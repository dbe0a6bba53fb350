using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Loads the templates of one scene and counts the loads for the loading bar. A template that cannot be loaded is logged once
/// and counts as ended: the scene is shown without its objects.
/// </summary>
/// <param name="findRow">Returns a template's bundles, or logs an error and returns a row without a path.</param>
sealed class SceneTemplates(Func<string, PrefabAndDependRes> findRow)
{
    readonly HashSet<string> broken = [];

    public int Started { get; set; }

    public int Ended { get; set; }

    /// <summary>Returns null, and never calls back, for a template that is known to be unusable.</summary>
    /// <param name="loaded">Runs inside this call if the template is cached.</param>
    public AssetLeases? Request(string name, Action<SceneObject> loaded)
    {
        if (broken.Contains(name)) return null;
        var row = findRow(name);
        if (string.IsNullOrEmpty(row.prefabPath))
        {
            broken.Add(name);
            return null;
        }
        Started++;
        var dependencies = new DependenceInfo();
        dependencies.SetPrefabInfo(row);
        var lease = new AssetLeases(OnFailed, bundle => LogBroken(name, bundle));
        lease.Request<SceneObject>(PrefabLab.Instance, row.prefabPath, OnLoaded, dependencies);
        return lease;

        void OnLoaded(SceneObject template)
        {
            Ended++;
            loaded(template);
        }

        void OnFailed()
        {
            Ended++;
            broken.Add(name);
        }
    }

    /// <summary>Several instances can wait for one template; only the first logs its failure.</summary>
    void LogBroken(string name, string bundle)
    {
        if (broken.Contains(name)) return;
        CustomDebug.LogError($"The scene object '{name}' is left out: '{bundle}' is missing or broken.");
    }
}
