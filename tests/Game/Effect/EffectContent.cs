using System.Text;
using CusProtobuf;
using Vorn.Core;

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
        content.Install($"fx/go/{name}.bndl", (name, "template", Encoding.UTF8.GetBytes($$"""
            { "layer": "UI", "position": [1, 2, 3],
              "ParticleEmitter": { "settings": { "Loop": true, "Rate": 1 } },
              "BillboardRenderer": { "sharedMaterials": ["fx/mat/{{name}}"] } }
            """)));
        content.Install($"fx/info/{name}_fxinfo.bndl", (name, nameof(FxAndDepSO), Encoding.UTF8.GetBytes($$"""
            { "prefabAndDependRes": { "prefabPath": "fx/go/{{name}}.bndl", "materialPath": ["fx/mat/{{name}}.bndl"] } }
            """)));
    }

    /// <summary>Installs each row's effect and loads the tables.</summary>
    public static void LoadEffectTables(this ContentStage content, UIFxECont[] rows, params PreloadFxECont[] preloads)
    {
        foreach (var row in rows) content.InstallEffect(row.fx_cn_a!);
        var (table, preloadTable) = (new UIFxECont_Assemble(), new PreloadFxECont_Assemble());
        table.uIFxEContList.AddRange(rows);
        preloadTable.preloadFxEContList.AddRange(preloads);
        content.Package.Put(table);
        content.Package.Put(preloadTable);
        content.Package.Put(new FootMarkFxECont_Assemble());
        var loaded = false;
        FxTable.LoadData(_ => loaded = true);
        content.Stage.StepUntil(() =>
        {
            ExlDataManger.Instance.Update();
            return loaded;
        });
    }
}
