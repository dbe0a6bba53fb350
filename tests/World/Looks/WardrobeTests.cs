/*
 * Drives the wardrobe panel with simulated taps on a joined client, then judges the preview by the
 * objects in the engine's scene. xUnit builds the class anew for each test, so the constructor's
 * stage and client belong to one test and Dispose ends them. A test usually calls Open, then Tap,
 * then lets the stage run, because models arrive some frames after the tap that asks for them.
 * Models, Weapons and Figure search the scene again at each read and recognise the preview by its
 * place in the world, which IsInSlot checks.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;
using static Vorn.World.Tests.MapIds;

namespace Vorn.World.Tests;

/// <summary>The wardrobe and its preview, on a real client.</summary>
public sealed class WardrobeTests : IDisposable
{
    const string Page = "wardrobe_view";

    /// <summary>The shimmering robe, the crown, the daggers, the phoenix's wings, the deer and the ornament.</summary>
    static readonly string[] FullDress =
    [
        "card_4", "tab_hat", "card_3", "tab_weapon", "card_4", "tab_wings", "card_3", "tab_mount", "card_2", "tab_ornament",
        "card_2",
    ];

    readonly WorldStage stage = new(static settings => settings with { Bots = 0, CreaturesWander = false });

    public WardrobeTests() => Client = stage.Join("Mira");

    GameClient Client { get; }

    /// <summary>
    /// Looked up by name at each read, so null means that no preview camera exists at that moment.
    /// The tests use this to see that closing has removed it.
    /// </summary>
    Camera? PreviewCamera => Client.App.World.Find("PrerenderCamGO_0")?.Get<Camera>();

    /// <summary>The visible models in the first slot: the figure, its wings and its mount.</summary>
    static List<SkinnedMeshRenderer> Models => ActorResManager.Instance.ActorRootTrans.Object.GetAll<SkinnedMeshRenderer>()
        .FindAll(static skin => skin.Enabled && IsInSlot(skin.Transform));

    /// <summary>
    /// Single throws unless exactly one figure is visible, so a former figure left beside the new
    /// one also fails the test.
    /// </summary>
    static SkinnedMeshRenderer Figure => Models.Single(static skin => skin.Object.Name == "bone_person");

    static List<Transform> Weapons => [.. PropResManager.Instance.GetRootGOTrans().Children.Where(IsInSlot)];

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Figure_ends_up_in_the_last_choice_and_only_wearing_changes_the_player()
    {
        var player = ActorManager.Instance.Player!.ActData;
        Open();
        Tap(FullDress);
        // These choices follow the full dress without a wait, so earlier models may still be
        // loading. Only the last card of each tab may win, such as card_2 for the robe. The mount
        // from the full dress is not touched again.
        Tap("tab_wings", "card_2", "tab_weapon", "card_5", "card_3", "tab_robe", "card_3", "card_2");
        stage.Wait(1);

        Assert.Equal("person_ginkgo0", Figure.SharedMaterial!.Name);
        Assert.Equal("bow_1", Assert.Single(Weapons).Object.Name);
        Assert.Equal(208, Assert.Single(ActorManager.Instance.GetActorsByType(EActorType.Wing)).TypeID);
        // The figure, the new wings and the deer that remains from the full dress.
        Assert.Equal(3, Models.Count);
        // Nothing was worn yet, so the player's own body must still be the old one.
        Assert.Equal("person_sword0", player.bodyName);

        Tap("wear");
        Client.StepUntil(() => player.bodyName == "person_ginkgo0", seconds: 1);
        Tap("card_3");
        // A robe that the role lacks can be previewed but not worn: the status is shown and the
        // button is gone.
        Assert.Equal(("Not found yet", false), (Panels.Read(Page, "status"), Panels.Shows(Page, "wear")));
        Tap("reset");
        stage.Wait(1);
        // Reset returns to what the player wears now, the ginkgo robe, and drops the previewed
        // wings and mount.
        Assert.Equal("person_ginkgo0", Assert.Single(Models).SharedMaterial!.Name);

        Tap("card_1", "wear");
        Client.StepUntil(() => player.bodyName == "person_sword0", seconds: 1);
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Worn_mount_is_shown_only_on_its_own_tab()
    {
        new Wardrobe(Client).Use(Wardrobe.Deer);
        Open();
        stage.Wait(1);
        // The deer is worn by now, yet the tab that is open first shows the figure alone.
        Assert.Single(Models);

        Tap("tab_mount");
        stage.Wait(1);
        Assert.Equal(2, Models.Count);
    }

    [Fact]
    public void Dragging_turns_the_figure_with_its_mount_and_props_and_leaves_the_player_standing()
    {
        Open();
        Tap("tab_wings", "card_2", "tab_mount", "card_2");
        stage.Wait(1);
        var (start, yaw) = (ActorManager.Instance.Player!.Pos, Figure.Transform.Euler.Y);

        // Over the stick.
        Client.Push(new WindowEvent(WindowEventKind.PointerPressed, 140, 500));
        // Moves 200 pixels to the right in steps of 50, with time after each for the game to
        // handle it.
        for (var x = 140; x <= 340; x += 50)
        {
            Client.Push(new WindowEvent(WindowEventKind.PointerMoved, x, 500));
            stage.Wait(0.1);
        }
        var deer = Models.Single(static skin => skin.Object.Name == "bone_deer").Transform;
        var wings = Assert.Single(ActorManager.Instance.GetActorsByType(EActorType.Wing));
        // The 200 pixels turn the figure by -120 degrees, or 0.6 a pixel. Adding 360 gives the
        // same direction as a positive angle. The deer is compared with the figure's first yaw, as
        // both must turn together.
        Assert.Equal(yaw + 360 - 120, deer.Euler.Y, 0.1f);
        Assert.Equal(0, Vector3.Distance(deer.FindDeep("ride")!.Position, Figure.Transform.Position), 0.02f);
        Assert.Equal(0, Vector3.Distance(Figure.Transform.FindDeep("Bone_wing")!.Position, wings.Pos), 1e-3f);
        Assert.Equal(0, Vector3.Distance(Figure.Transform.FindDeep("Bone002")!.Position, Assert.Single(Weapons).Position), 1e-3f);
        Assert.Equal(start, ActorManager.Instance.Player!.Pos);
    }

    [Fact]
    public void World_and_overheads_are_hidden_until_a_map_change_closes_the_wardrobe()
    {
        Open();
        Tap(FullDress);
        Assert.Equal((false, false), (HUDManager.Instance.HUDCanvas!.Enabled, CamManager.Instance.MainCam!.Enabled));

        // The wardrobe is still open here; nothing taps "close", so the map change has to clean
        // up.
        Client.ChangeMap(Cave);
        Client.SkipStory();
        stage.Wait(1);
        Assert.Equal((true, true), (HUDManager.Instance.HUDCanvas!.Enabled, CamManager.Instance.MainCam!.Enabled));
        Assert.Null(PreviewCamera);
        Assert.Equal((0, 0), (Models.Count, Weapons.Count));
    }

    [Fact]
    public void Thirty_visits_leave_no_camera_texture_or_prop()
    {
        var textures = new List<RenderTexture>();
        // The first visits fill the pools of panels and effects, and that of sounds for taps in quick succession.
        Visit(FullDress.Length, seconds: 1);
        Visit(0, seconds: 0);
        Visit(FullDress.Length, seconds: 0);
        // Taken after the warm-up visits, so that pools filling for the first time don't count as
        // growth.
        var before = TakeCensus();
        // Most are cut short while something is still loading.
        for (var visit = 0; visit < 30; visit++) Visit(visit % (FullDress.Length + 1), seconds: visit % 5 == 4 ? 0.5 : 0);

        Assert.Equal((0, 0), (Models.Count, Weapons.Count));
        // Comparing text instead of a count makes a failure print what has grown.
        Assert.Equal("", string.Join('\n', TakeCensus().GrowthSince(before)));
        // The pool destroys a texture once it has been idle for 60 frames.
        stage.Wait(2.5);
        Assert.DoesNotContain(textures, static texture => texture.Exists());
        Assert.Null(PreviewCamera);
        Assert.Empty(Client.Errors);

        Census TakeCensus()
        {
            // Destroys the idle weapons, of which the pool may keep a few. One that was never given back would stay.
            PropResManager.Instance.Reset();
            return Census.Take(stage, Client);
        }

        // Taps only the first entries of the full dress. In the loop, visit 14 makes 14 % 12 = 2
        // taps and waits half a second, since 14 % 5 is 4; visit 15 makes 3 and closes at once.
        void Visit(int taps, double seconds)
        {
            Open();
            Client.StepUntil(() => PreviewCamera != null);
            // Must be read before the panel closes, while the camera still exists.
            textures.Add(PreviewCamera!.Target!);
            Tap(FullDress[..taps]);
            stage.Wait(seconds);
            Tap("close");
        }
    }

    [Fact]
    public void Every_card_fits_its_texts_in_both_languages()
    {
        foreach (var language in new[] { Server.Language.English, Server.Language.Chinese })
        {
            MultiLanguageManager.Instance.SetUsingLanguage((int)language);
            NotificationManager.Instance.PostMessage(ENotificationInfo.ChangeLanguage, (int)language);
            stage.Wait(1);
            Open();
            foreach (var tab in new[] { "tab_robe", "tab_hat", "tab_weapon", "tab_wings", "tab_mount", "tab_ornament" })
            {
                Tap(tab, "pose");
                for (var card = 1; card <= 5; card++)
                {
                    Tap($"card_{card}");
                    // Checked after each card, because the status text depends on the card chosen.
                    Assert.Empty(Panels.OverflowingTexts());
                }
            }
            Tap("close");
        }
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Medal_and_halos_come_and_go_one_by_one_even_where_they_share_an_effect()
    {
        var previews = PreRenderModelManager.Instance;
        var slot = previews.GetUseableRenderer();
        var all = new PreviewModelInfo { entityID = 1, medalHonorID = 1, followerHaloID = 1, babyHaloID = 1 };

        Assert.Equal(3, CountEffects(all));
        Assert.Equal(2, CountEffects(all with { followerHaloID = 0 }));
        // Another entity must get all three effects again.
        Assert.Equal(3, CountEffects(all with { entityID = 2 }));
        Assert.Equal(1, CountEffects(all with { medalHonorID = 0, babyHaloID = 0 }));

        // Asks for the preview in 30 successive frames, with isUpdate only in the first, to give
        // effects time to load. An effect counts only with an enabled renderer, so a hidden one in
        // the slot is left out.
        int CountEffects(PreviewModelInfo info)
        {
            for (var frame = 0; frame < 30; frame++)
            {
                previews.PrerenderActor(slot, info, out _, isUpdate: frame == 0);
                stage.Step();
            }
            return Client.App.World.Find(EffectManager.EFFECT_ROOT_NAME)!.Transform.Children
                .Count(static effect => IsInSlot(effect) && effect.Object.GetAll<Renderer>().Exists(static r => r.Enabled));
        }
    }

    /// <summary>
    /// The preview stands around this point, so an object at (-95, 0, 100), 5 units away, counts as
    /// part of it.
    /// </summary>
    static bool IsInSlot(Transform transform) => Vector3.Distance(transform.Position, new Vector3(-100, 0, 100)) < 10;

    void Open()
    {
        Client.TapIcon("wardrobe");
        Client.WaitForPanel(Page);
    }

    void Tap(params string[] elements)
    {
        foreach (var element in elements) Client.Tap(Page, element);
    }
}
