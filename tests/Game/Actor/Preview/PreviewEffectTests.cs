/*
 * Checks the extras of a model preview: ornaments, footprints, the ground effect and the glow on
 * clothes. A test loads the table rows it needs, calls Show with a changed PreviewModelInfo and
 * then counts the effects that are playing or reads the materials. Successive calls to Show act on
 * the same preview, so the order of steps matters, and Close ends it.
 */
using CusProtobuf;
using Vorn.Core;
using static Vorn.Game.Tests.EffectContent;
using static Vorn.Game.Tests.PreviewStage;

namespace Vorn.Game.Tests;

public sealed class PreviewEffectTests : IDisposable
{
    readonly PreviewStage stage = new();

    public PreviewEffectTests() => stage.Models.InstallOrnaments();

    static (int Sparks, int Rings) Counts => (Playing("spark").Count, Playing("ring").Count);

    ContentStage Content => stage.Models.Content;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Ornament_waits_for_the_model_changes_with_its_id_and_moves_to_the_next_model()
    {
        // Stepped just once, so the ornament is not there yet and the preview may not call itself
        // complete.
        stage.Show(Man with { fantasyID = 1 }, 1);
        Assert.False(stage.IsComplete);

        (PreviewModelInfo Info, (int, int) Counts)[] steps =
        [
            (Man with { fantasyID = 1 }, (1, 0)), (Man with { fantasyID = 2 }, (0, 1)), (Posed with { fantasyID = 2 }, (0, 1)),
            (Posed with { fantasyID = 99 }, (0, 0)), (Posed with { fantasyID = 1 }, (1, 0)),
        ];
        foreach (var (info, counts) in steps)
        {
            stage.Show(info);
            Assert.Equal((counts, true), (Counts, stage.IsComplete));
        }
        stage.Close();
        Assert.Equal((0, 0), Counts);
    }

    [Fact]
    public void Footprints_come_at_their_interval_and_go_with_their_id()
    {
        Content.LoadTables(FxTable.LoadData, new UIFxECont_Assemble(), new PreloadFxECont_Assemble(), new FootMarkFxECont_Assemble
        {
            footMarkFxEContList = { new() { id = 5, name = "spark", interval = 0.5f, duration = 2 } },
        });
        stage.Show(Man with { footprintID = 5 }, 300);
        Assert.InRange(Counts.Sparks, 3, 4);

        // Two steps are far less than a print's duration, so they are removed with the id and do
        // not just fade out.
        stage.Show(Man, 2);
        Assert.Equal((0, true), (Counts.Sparks, stage.IsComplete));
    }

    [Fact]
    public void Ground_effect_needs_the_ground_and_ends_with_the_preview()
    {
        Content.LoadTables(ConstTable.LoadData, new ConstECont_Assemble
        {
            constEContList = { new() { id = 50702, content = "ring" } },
        });
        // Asking for the effect without the ground shows nothing.
        stage.Show(Man with { needGroundFx = true });
        Assert.Equal(0, Counts.Rings);
        stage.Show(Man with { needGround = true, needGroundFx = true });
        // The ring must lie where the first skin stands.
        Assert.Equal(stage.Skins[0].Transform.Position, Assert.Single(Playing("ring")).Position);
        stage.Close();
        Assert.Equal(0, Counts.Rings);
    }

    [Fact]
    public void Glow_carries_over_to_new_clothes_and_releases_its_texture()
    {
        Content.Install("actor/tex/waves.bndl", ("waves", "texture", Content.Texture()));
        Content.LoadTables(DressFlowLightTable.LoadData, new DressFlowECont_Assemble
        {
            dressFlowEContList =
            {
                new()
                {
                    // The two speeds are spread over the two materials of the body: the first gets
                    // 2 and the second 3.
                    id = 1, chartletName = "waves", speedX = "[2,3]", speedZ = "[0,0]",
                    tillingX = "[1,1]", tillingY = "[1,1]", tillingZ = "[0,0]", tillingW = "[0,0]",
                },
            },
        });
        stage.Show(Man with { dressFlowLightID = 1 });
        // Only the clothes change. The glow must appear on the new materials and the old ones must
        // give up the texture, so the count stays at 1.
        stage.Show(Man with { dressFlowLightID = 1, bodyName = "man_gold0" });
        var materials = stage.Skins[0].SharedMaterials;
        Assert.Equal([2, 3], materials.Select(static material => material!.GetFloat("_FlowLightXSpeed")));
        Assert.Equal((true, 1), (materials[0]!.GetKeyword("FLOW_LIGHT_ON"), References()));

        // The same clothes without the glow, so the materials read before are still the ones worn.
        stage.Show(Man with { bodyName = "man_gold0" }, 1);
        Assert.Equal((false, 0), (materials[0]!.GetKeyword("FLOW_LIGHT_ON"), References()));

        static int References() => TextureLab.Instance.GetResLoader("actor/tex/waves.bndl")!.RefCount;
    }
}
