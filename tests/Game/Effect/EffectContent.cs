/*
 * Builds small effects and their tables inside a test's content package, so that effect tests run
 * on real loading paths. An effect consists of three bundles that refer to each other by path: the
 * material with its shader, the template, and an info asset naming both. Tables are put into the
 * package first and then loaded by stepping the stage until the load reports back.
 */
using System.Text;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>Installs effects and the effect tables in a test's package.</summary>
static class EffectContent
{
    const string Shader = """
        like Transparent
        properties
          _Area vector 0 0 0 0
        """;

    /// <summary>Installs a UI effect of one endless particle.</summary>
    public static void InstallEffect(this ContentStage content, string name)
    {
        content.Install($"fx/mat/{name}.bndl",
            (name, "material", Encoding.UTF8.GetBytes($$"""{ "shader": "fx/mat/{{name}}#clipped" }""")),
            ("clipped", "shader", Encoding.UTF8.GetBytes(Shader)));
        // The template has a non-zero position of its own, so a placement that fails to replace it
        // shows up when the renderer's position is checked.
        content.Install($"fx/go/{name}.bndl", (name, "template", Encoding.UTF8.GetBytes($$"""
            { "layer": "UI", "position": [1, 2, 3],
              "ParticleEmitter": { "settings": { "Loop": true, "Rate": 1 } },
              "BillboardRenderer": { "sharedMaterials": ["fx/mat/{{name}}"] } }
            """)));
        content.Install($"fx/info/{name}_fxinfo.bndl", (name, nameof(FxAndDepSO), Encoding.UTF8.GetBytes($$"""
            { "prefabAndDependRes": { "prefabPath": "fx/go/{{name}}.bndl", "materialPath": ["fx/mat/{{name}}.bndl"] } }
            """)));
    }

    /// <summary>Returns the pooled effects of that name that are showing.</summary>
    public static List<Transform> Playing(string name) =>
    [
        .. (App.Current.World.Find(EffectManager.EFFECT_ROOT_NAME)?.Transform.Children ?? []).Where(effect =>
            effect.Object.Name.EndsWith($"_{name}", StringComparison.Ordinal)
            && effect.Object.GetAll<Renderer>().Exists(static renderer => renderer.Enabled)),
    ];

    /// <summary>Installs each row's effect and loads the tables.</summary>
    public static void LoadEffectTables(this ContentStage content, UIFxECont[] rows, params PreloadFxECont[] preloads)
    {
        // Only the UI rows get content here; an effect named just in a preload row must be
        // installed by the caller.
        foreach (var row in rows) content.InstallEffect(row.fx_cn_a!);
        var (table, preloadTable) = (new UIFxECont_Assemble(), new PreloadFxECont_Assemble());
        table.uIFxEContList.AddRange(rows);
        preloadTable.preloadFxEContList.AddRange(preloads);
        content.LoadTables(FxTable.LoadData, table, preloadTable, new FootMarkFxECont_Assemble());
    }

    public static void LoadTables(this ContentStage content, Action<Action<bool>> load, params Message[] tables)
    {
        foreach (var table in tables) content.Package.Put(table);
        var loaded = false;
        load(_ => loaded = true);
        // The condition also drives the table manager, so the load advances with each check
        // instead of waiting for a component to update it.
        content.Stage.StepUntil(() =>
        {
            ExlDataManger.Instance.Update();
            return loaded;
        });
    }
}
