/*
 * Exercises the effect pool from request to destruction: placement, loading, delay and run time,
 * recycling, cleaning, scene changes and reset. The constructor installs the content, loads the
 * tables, adds a component that updates the manager on each frame and then initialises the pool.
 * Tests request effects by table id or by name, step the stage until they are loaded, and stop
 * them to send them to the pool. Much depends on the order in which effects are created and
 * stopped, since numbering, reuse and cleaning all follow it.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;
using static Vorn.Core.EffectRes;

namespace Vorn.Game.Tests;

public sealed class EffectPoolTests : IDisposable
{
    /// <summary>
    /// Ids of the UI rows loaded in the constructor. The spark and smoke effects have no such row
    /// and are requested by name.
    /// </summary>
    const int Glow = 1, Timed = 2, Kept = 3;

    readonly ContentStage content = new();

    public EffectPoolTests()
    {
        content.InstallEffect("spark");
        content.InstallEffect("smoke");
        content.LoadEffectTables(
            [
                new() { id = Glow, fx_cn_a = "glow", level = 7, anchorType = 4, posx = 10, posy = 20 },
                new() { id = Timed, fx_cn_a = "timed", delay = 1, duration = 2 },
                new() { id = Kept, fx_cn_a = "kept", notRecycle = 1 },
            ],
            new PreloadFxECont { id = 1, preloadName = "smoke", preloadType = 1 },
            new PreloadFxECont { id = 2, preloadName = "spark" });
        UIRoot.UpdateScaleFactor(0);
        Stage.App.World.Create("managers").Add<Managers>();
        Effects.Init();
    }

    static EffectManager Effects => EffectManager.Instance;

    GameStage Stage => content.Stage;

    public void Dispose() => content.Dispose();

    [Fact]
    public void Settings_made_while_loading_apply_to_the_loaded_effect()
    {
        var camera = UIRoot.Instance.UICam;
        var element = Stage.App.World.Create("element").Transform;
        element.Position = new Vector3(100, 200, 0);
        var effect = Effects.CreateDynamicUIEffect(element, new Rect(10, 20, 30, 40), Glow)!;
        // Hiding effects at this point does not hold this one back: it still becomes active once
        // its content is loaded.
        Effects.SetUsingEffectShow(false);
        Assert.False(effect.ReallyActive);

        Loaded(effect);
        Stage.Step(frames: 2);

        var draw = Assert.Single(content.Graphics.Draws, draw => draw.Camera == camera);
        // The rectangle is passed on as its two corners, so 10 + 30 gives 40 and 20 + 40 gives 60.
        // Sorting order 7 is the row's level.
        Assert.Equal(new Vector4(10, 20, 40, 60), draw.GetVector("_Area"));
        var renderer = effect.ParnentGameObject.GetAll<Renderer>().Single();
        Assert.Equal((7, new Vector3(100, 200, 25)), (renderer.SortingOrder, renderer.Transform.Position));

        Effects.StopEffect(effect);
        Assert.Equal(("[Effect]", false), (effect.ParnentGameObject.Transform.Parent!.Object.Name, renderer.Enabled));
        Assert.Same(effect, Effects.CreateUIEffect3(Glow));
        // Reuse must clear the area of the previous request, or the new effect would stay clipped
        // to the old element.
        Assert.Equal((Vector4.Zero, true), (renderer.SharedMaterial!.GetVector("_Area"), renderer.Enabled));
    }

    [Fact]
    public void Each_request_form_positions_and_parents_its_effect()
    {
        (SceneObject? Parent, string Root, Vector3 Position)[] cases =
        [
            (Effects.CreateUIEffect(Glow, y: 5), "[Effect]", new(370, 645, 25)),
            (Effects.CreateUIEffect(Glow, 8, -1, 2, false)!.ParnentGameObject, "[Effect]", new(719, 2, 25)),
            (Effects.CreateUIEffect(99, "spark", new Vector2(3, 4), 1, 0, 0), "[Effect]", new(3, 4, 0)),
            (Effects.CreateUIEffect2(Glow, x: 1)!.ParnentGameObject, "[Effect]", new(361, 660, 25)),
            (Effects.CreateUIEffect3(Glow, x: 1)!.ParnentGameObject, "[Effect]", new(1, 660, 25)),
            (Effects.CreateMainUIEffect(Glow), "[Effect_MainUI]", new(370, 660, 25)),
            (Effects.CreateMainUIEffect(Glow, 6, 1, 2, true)!.ParnentGameObject, "[Effect_MainUI]", new(1, 2, 25)),
        ];

        Assert.All(cases, static expected => Assert.Equal(
            (expected.Root, expected.Position),
            (expected.Parent!.Transform.Parent!.Object.Name, expected.Parent.Transform.Position)));
        Effects.SetMainUIEffectActive(false);
        Assert.Equal(2, cases.Count(static one => !one.Parent!.ActiveInHierarchy));
    }

    /// <summary>
    /// The banner of 72 takes the top from 1280 down to 1208, while the middle stays at 640 and the
    /// bottom at 0. Anchor 10 yields the origin.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1208)]
    [InlineData(1, 360, 1208)]
    [InlineData(5, 720, 640)]
    [InlineData(7, 360, 0)]
    [InlineData(10, 0, 0)]
    public void A_banner_lowers_the_top_anchors_only(uint anchor, float x, float y)
    {
        UIRoot.UpdateScaleFactor(72);
        Assert.Equal(new Vector2(x, y), EffectManager.GetAnchorPos(anchor));
    }

    [Fact]
    public void The_effect_recycled_last_is_reused_first()
    {
        EffectRes[] effects = [InScene("spark"), InScene("smoke"), InScene("spark")];
        // Effects without a table id share a negative id per name, in order of first use, while
        // the uid goes up with each new effect.
        Assert.Equal([(-1, 1u), (-2, 2u), (-1, 3u)], effects.Select(static effect => (effect.ID, effect.UID)));
        Effects.StopEffect(effects[2]);
        Effects.StopEffect(effects[0].ParnentGameObject);
        // Smoke is stopped last but has another id, so it must not be handed out for a spark
        // request.
        Effects.StopEffect(effects[1]);

        Assert.Same(effects[0].ParnentGameObject, Effects.CreateSkillEffect("spark", 0, 0, 0));
        Assert.Equal((EffectStatus.Playing, EffectType.Actor), (effects[0].Status, effects[0].Type));
        Assert.Equal(EffectStatus.Recycled, effects[2].Status);
    }

    [Fact]
    public void An_effect_that_was_destroyed_with_its_holder_is_not_reused()
    {
        var (effect, actor) = (InScene("spark"), Stage.App.World.Create("actor"));
        effect.SetParent(actor.Transform);
        Effects.StopEffect(effect);
        // The stopped effect is still attached to the actor and goes down with it. The pool has to
        // notice this on the next request and create a new effect.
        actor.DestroyNow();

        Assert.True(InScene("spark").ReallyActive);
        Assert.Equal(EffectStatus.Destoryed, effect.Status);
    }

    [Fact]
    public void Delay_and_run_time_count_from_instantiation()
    {
        var (timed, endless) = (Effects.CreateUIEffect2(Timed)!, InScene("spark"));
        Loaded(timed);
        var statuses = new List<EffectStatus>();
        // The checks come after 55, 70, 175 and 190 frames. At 60 frames a second they lie on
        // either side of the delay of 1 second and of the end at 3, which is delay plus duration.
        foreach (var frames in new[] { 55, 15, 105, 15 })
        {
            Stage.Step(frames: frames);
            statuses.Add(timed.Status);
        }

        Assert.Equal([EffectStatus.ResLoaded, EffectStatus.Playing, EffectStatus.Playing, EffectStatus.Recycled], statuses);
        Assert.Equal(EffectStatus.Playing, endless.Status);
    }

    /// <summary>
    /// Ten frames are far less than a run time of 2, so the early removal comes from the failed
    /// load. With run time 0 the object stays until it is stopped, and stopping one that is already
    /// gone must do no harm.
    /// </summary>
    [Theory]
    [InlineData(2, false)]
    [InlineData(0, true)]
    public void Effect_without_content_is_destroyed_unless_its_owner_has_to_stop_it(float runTime, bool stays)
    {
        var parent = Effects.CreateSkillEffect("missing", 0, 0, runTime);
        Stage.Step(frames: 10);
        Assert.Equal(stays, parent.Exists());
        Effects.StopEffect(parent);
        Stage.Step();
        Assert.False(parent.Exists());
    }

    [Fact]
    public void Stopping_a_loading_effect_destroys_it_and_releases_its_assets()
    {
        var effect = Effects.CreateUIEffect2(Glow)!;
        // At this status the info asset is loaded and the prefab is on its way, so the stop has to
        // give back both. The 30 frames afterwards let the pending load finish.
        Stage.StepUntil(() => effect.Status == EffectStatus.ResLoadingPrefab);
        Effects.StopEffect(effect);
        Effects.StopEffect(effect);
        Stage.Step(frames: 30);

        Assert.Equal((EffectStatus.Destoryed, false), (effect.Status, effect.ParnentGameObject.Exists()));
        Assert.Equal(0, ScriptableObjLab.Instance.GetResLoader("fx/info/glow_fxinfo.bndl")!.RefCount);
        Assert.Equal(0, PrefabLab.Instance.GetResLoader("fx/go/glow.bndl")!.RefCount);
        Assert.Empty(Stage.Errors);
    }

    [Fact]
    public void Each_requester_gets_its_own_callback_once()
    {
        var calls = new List<string>();
        var parent = Effects.CreateUIEffectWithCallBack(Glow, (id, name) => calls.Add($"first {id} {name}"));
        Stage.StepUntil(() => calls.Count > 0);
        Effects.StopEffect(parent);
        // The pooled effect is ready, so the second callback runs during the request itself, and
        // the first must not be called again.
        Assert.Same(parent, Effects.CreateUIEffectWithCallBack(Glow, (_, _) => calls.Add("second")));

        Assert.Equal(["first 1 glow", "second"], calls);
    }

    /// <summary>
    /// A pool of 40 is left alone. With 42, index 41 was stopped just now and has not waited, so
    /// index 40 goes as the newest that has. The second update shows that one clean does not follow
    /// directly on another.
    /// </summary>
    [Theory]
    [InlineData(40, new int[0])]
    [InlineData(42, new[] { 40 })]
    public void A_clean_destroys_the_newest_effect_that_has_waited_long_enough(int recycled, int[] destroyed)
    {
        var effects = Enumerable.Range(0, recycled).Select(static _ => Effects.CreateUIEffect2(Glow)!).ToList();
        Loaded(effects[^1]);
        Stage.Step(frames: 2);
        effects[..^1].ForEach(Effects.StopEffect);
        // Without the managers no update, and so no clean, runs while the 180 steps of 0.25
        // seconds let the effects wait for 45 seconds.
        Stage.App.World.Find("managers")!.Active = false;
        Stage.Step(0.25, frames: 180);
        Effects.StopEffect(effects[^1]);
        Effects.Update();
        Effects.Update();

        Assert.Equal(destroyed, Enumerable.Range(0, recycled).Where(i => effects[i].Status == EffectStatus.Destoryed));
    }

    [Fact]
    public void A_dungeon_change_keeps_only_what_the_next_dungeon_may_need()
    {
        EffectRes[] effects =
        [
            InScene("spark", dungeon: 7), InScene("spark", dungeon: 5), Loaded(Effects.CreateUIEffect2(Glow)!),
            InScene("spark", dungeon: 7), InScene("spark", dungeon: 5), Loaded(Effects.CreateUIEffect2(Glow)!),
            Loaded(Effects.CreateUIEffect2(Kept)!), Loaded(Effects.CreateUIEffect2(Kept)!),
        ];
        // Stops one spark of each dungeon, one glow and one kept effect. The last kept effect is
        // stopped a second later, so at the switch the two have waited about 4 and 3 seconds.
        foreach (var effect in effects[3..7]) Effects.StopEffect(effect);
        Stage.Step(0.25, frames: 4);
        Effects.StopEffect(effects[7]);
        Stage.Step(0.25, frames: 12);

        Effects.ClearWhenSwitchingScene(7);

        // Sparks of dungeon 7 survive both in use and pooled, and those of dungeon 5 in neither
        // state. The glow survives only in use. A pooled kept effect is spared after 3 seconds but
        // not after 4.
        Assert.Equal([true, false, true, true, false, false, false, true], effects.Select(static effect => effect.ReallyActive));
    }

    [Fact]
    public void A_reset_destroys_preloaded_and_recycled_effects()
    {
        Effects.StopEffect(InScene("spark"));
        NotificationManager.Instance.PostCommand(NoticeCommand.ENTER_GAME_MSG);
        Effects.CreateUIEffect(Glow);
        // Entering the game preloads smoke, whose row has preloadType 1, and adds nothing for the
        // spark row, which leaves that field unset.
        Assert.Equal(["Effect1_spark", "Effect2_smoke", "Effect3_glow"], Children("[Effect]"));

        Effects.Reset();
        Effects.SetUsingEffectShow(true);
        // The step lets the destruction take effect before the children are listed.
        Stage.Step();

        Assert.Equal(["Effect3_glow"], Children("[Effect]"));
        Assert.Equal(["[特效]特效显隐失败，特效不存在！(uid:2"], Stage.Errors);
    }

    [Fact]
    public void A_preloaded_effect_is_invisible_until_it_is_used()
    {
        NotificationManager.Instance.PostCommand(NoticeCommand.ENTER_GAME_MSG);
        // The first time loads the effect; the second finds it in the pool.
        for (var i = 0; i < 2; i++)
        {
            Stage.Step(frames: 60);
            // Showing the effects in use must not reveal one that is only preloaded.
            Effects.SetUsingEffectShow(true);
            Assert.Empty(EffectContent.Playing("smoke"));
            Assert.Equal(["Effect1_smoke"], Children("[Effect]"));
            Effects.LoadPreloadEffect(1);
        }

        var used = Effects.CreateSkillEffect("smoke", 0, 0, 0)!;
        // A memory collection on the map.
        Effects.ClearWhenSwitchingScene(0);
        // The skill gets the preloaded object itself, and the clearing must not take it away while
        // it is in use.
        Assert.Equal(("Effect1_smoke", used.Transform), (used.Name, Assert.Single(EffectContent.Playing("smoke"))));
    }

    [Fact]
    public void A_destroyed_pool_starts_again_and_ignores_its_old_effects()
    {
        var old = InScene("spark");
        Effects.Destroy();
        Stage.Step();
        Assert.Null(Stage.App.World.Find("[Effect]"));

        var (fresh, doomed) = (InScene("smoke"), InScene("smoke"));
        // Numbering restarts with the new pool, so the old effect has the same uid as the fresh
        // one. Stopping it must not stop the fresh one by mistake.
        Effects.StopEffect(old);
        Effects.DestoryEffect(doomed.ParnentGameObject);

        Assert.Equal((-1, old.UID, EffectStatus.Playing), (fresh.ID, fresh.UID, fresh.Status));
        Assert.Equal(EffectStatus.Destoryed, doomed.Status);
    }

    [Fact]
    public void Missing_and_broken_content_is_logged()
    {
        content.InstallText("fx/info/wrong_fxinfo.bndl");
        Assert.Null(Effects.CreateUIEffect(99));
        Assert.Null(Effects.CreateSkillEffect(null, 0, 0, 0));
        Assert.Null(Effects.CreateUIEffect3(99));
        Effects.CreateSkillEffect("wrong", 0, 0, 0);
        // Waiting for this effect also gives the broken info asset the time to fail, which puts
        // that error second in the log.
        var effect = InScene("spark");
        effect.ParnentGameObject.GetAll<ParticleEmitter>()[0].DestroyNow();
        // Showing the effect touches the destroyed emitter. The exception is caught and logged, so
        // it does not reach the caller.
        effect.SetShow(true);

        Assert.Equal(
            [
                "[资源] 在表格中找不到UI特效信息. （id:99）",
                "[资源加载]特效信息加载失败(path:fx/info/wrong_fxinfo.bndl)",
                "特效异常：spark(Copy1)The emitter is destroyed.",
            ],
            Stage.Errors);
    }

    /// <summary>
    /// The root must exist, so this suits only tests that have already requested an effect.
    /// </summary>
    IEnumerable<string> Children(string root) =>
        Stage.App.World.Find(root)!.Transform.Children.Select(static child => child.Object.Name);

    EffectRes InScene(string name, int dungeon = 0)
    {
        var effect = Effects.CreateSceneEffect(name, Vector3.Zero, Vector3.One, Quaternion.Identity)!;
        // The dungeon is set before the wait, so it is in place when the effect finishes loading.
        effect.DupID = dungeon;
        return Loaded(effect);
    }

    EffectRes Loaded(EffectRes effect)
    {
        // An effect counts as active once instantiated, even while its delay still holds back
        // playback.
        Stage.StepUntil(() => effect.ReallyActive);
        return effect;
    }

    sealed class Managers : Component
    {
        protected override void OnUpdate() => Effects.Update();
    }
}
