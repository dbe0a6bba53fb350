/*
 * Checks the drivers that change a built model from frame to frame: rim flash, wave, flowing glow,
 * hit shake and scaling. Each test gets its own player, whose body and head have separate
 * materials, so an effect on one can be told from the other. Flash and shake drivers are created
 * by the test and advanced through Run, while wave and glow go through the actor's state control.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class ModelDriverTests : IDisposable
{
    /// <summary>
    /// The two speeds differ so that a test can see which part got which value.
    /// </summary>
    static readonly DressFlowLightVO Glow = new() { keyword = 1, texName = "gold", bodySpeedX = 2, headSpeedX = 3 };

    readonly ModelStage stage = new();
    readonly Actor actor;

    // Parts with different textures keep their own materials.
    public ModelDriverTests() =>
        actor = stage.BuildPlayer(static data =>
        {
            data.bodyName = "man_gold0";
            data.headName = "man_a1";
        });

    ActorStateControl Control => actor.ActStateControl!;

    /// <summary>
    /// Looked up at each use, because a change of clothes gives the renderer other materials.
    /// </summary>
    Material Body => actor.Smr!.SharedMaterials[0]!;

    Material Head => actor.Smr!.SharedMaterials[1]!;

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The third value is the red channel about halfway through 0.3 s: 0.5 when white fades to
    /// black, 1 when white is held.
    /// </summary>
    [Theory]
    [InlineData(true, 0.5f)]
    [InlineData(false, 1)]
    public void Flash_colours_only_this_actors_body_and_ends_black(bool fades, float halfway)
    {
        var rim = new ActorRimColor();
        rim.AdjustData(actor);
        if (fades) rim.SetRimColor(Color.White, Color.Black, 0.3f);
        else rim.SetRimColor(Color.White, 0.3f);

        Run(10, rim.Update);
        Assert.Equal(halfway, Body.GetColor("_RimColor").R, 0.01f);
        Assert.Equal(Color.Black, Head.GetColor("_RimColor"));
        // The skin's own material must stay black too, since models that share the skin would
        // otherwise flash along.
        Assert.Equal(Color.Black, actor.ActRes!.Skin!.MatArray![0]!.GetColor("_RimColor"));
        // Twenty steps in total pass the end of the flash, so both variants must be black again.
        Run(10, rim.Update);
        Assert.Equal(Color.Black, Body.GetColor("_RimColor"));
    }

    [Fact]
    public void Wave_and_glow_move_to_new_clothes_but_not_to_the_models_next_owner()
    {
        Control.SetWaveRange(0.25f);
        StartGlow(Glow);
        stage.Settle();
        Assert.Equal((2, 3), (Body.GetFloat("_FlowLightXSpeed"), Head.GetFloat("_FlowLightXSpeed")));

        // The new name goes into the data first; ChangePart takes no argument and works from
        // there.
        actor.ActData.bodyName = "man_b0";
        actor.ChangePart();
        stage.Settle();
        Assert.StartsWith("man_b0", Body.Name, StringComparison.Ordinal);
        Assert.Equal((0.25f, true, "gold"), Look(Body));

        var model = actor.ActRes;
        ActorManager.Instance.DestroyActor(actor);
        var next = stage.BuildPlayer(static data => data.bodyName = "man_b0");
        // Makes sure that the next player really got the same model from the pool. A different
        // model would look clean in any case.
        Assert.Same(model, next.ActRes);
        // The wave range is back at 9 and the glow is off, though nothing in the test reset them.
        Assert.Equal((9, false, null), Look(next.Smr!.SharedMaterial!));

        static (float, bool, string?) Look(Material material) =>
            (material.GetFloat("_WaveRange"), material.GetKeyword("FLOW_LIGHT_ON"), material.GetTexture("_FlowLightTex")?.Name);
    }

    [Fact]
    public void Glow_stays_off_if_its_texture_arrives_late_or_is_no_texture()
    {
        stage.Content.Install("actor/tex/late.bndl", ("late", "texture", stage.Content.Texture()));
        StartGlow(new DressFlowLightVO { keyword = 1, texName = "late" });
        // Switched off before the stage settles, so the texture arrives when the glow is no longer
        // wanted.
        Control.SetFlowDisable();
        stage.Settle();
        // The bundle holds text, so the load yields no texture. That case is logged, and the glow
        // stays off.
        stage.Content.InstallText("actor/tex/words.bndl");
        StartGlow(new DressFlowLightVO { keyword = 1, texName = "words" });
        stage.Settle();

        Assert.False(Body.GetKeyword("FLOW_LIGHT_ON"));
        Assert.Contains(stage.Errors, static line => line.Contains("流光贴图为空:actor/tex/words.bndl", StringComparison.Ordinal));
    }

    [Fact]
    public void Shake_pushes_the_model_back_and_returns_it_while_the_scale_converges()
    {
        actor.ActData.HitShakeDis = 0.2f;
        actor.ActData.Scale = 1;
        var (scaler, model) = (new ActorModelScaler(), actor.InnerGO!.Transform);
        scaler.AdjustData(actor);
        // Changed after AdjustData, so the scaler starts at 1 and has a distance to cover.
        actor.ActData.Scale = 1.2f;
        scaler.StartShakeMove();

        Run(6, scaler.Update);
        // After six updates the model is pushed back along z and the scale is halfway from 1 to
        // 1.2. After twenty more both have reached their final values exactly.
        Assert.Equal(-0.1107f, model.LocalPosition.Z, 0.001f);
        Assert.Equal(1.1f, model.LocalScale.Y, 0.001f);
        Run(20, scaler.Update);
        Assert.Equal((Vector3.Zero, new Vector3(1.2f)), (model.LocalPosition, model.LocalScale));
    }

    void StartGlow(DressFlowLightVO glow)
    {
        // The description goes in before the texture is requested, so the glow's values are known
        // when the texture arrives.
        Control.InitVO(glow);
        Control.GetFlowTex(glow.texName);
    }

    void Run(int frames, Action update)
    {
        for (var i = 0; i < frames; i++)
        {
            // Time advances before the update, so the driver sees the new frame.
            stage.Step();
            update();
        }
    }
}
