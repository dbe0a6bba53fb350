/*
 * Checks how an actor's model is built, changed, hidden and taken down, including what happens
 * when content is missing. BuildPlayer gives a finished player, whereas StartPlayer and Start only
 * begin a build, which Settle then completes; tests act between the two to hit a load in progress.
 * Failures are judged by the lines in stage.Errors and by the loading check of the registry. Morph
 * and disguise tasks are set on the player before Start, because the build reads them.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.Core.TransformTask.ETransTaskState;
using static Vorn.Game.Tests.EffectContent;

namespace Vorn.Game.Tests;

public sealed class EntityCreaterTests : IDisposable
{
    readonly ModelStage stage = new();

    static ActorManager Registry => ActorManager.Instance;

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(true, Layers.Player)]
    [InlineData(false, Layers.Actor)]
    public void A_player_is_placed_linked_and_announced_and_later_taken_down(bool isOwn, Layers layer)
    {
        var announced = new List<object?>();
        // Registered before the build, or the message would be missed.
        NotificationManager.Instance.AddMessage(ENotificationInfo.EntityCreatFinish, (_, actor) => announced.Add(actor));
        var player = stage.BuildPlayer(isOwn: isOwn);

        // Kept in a local, as the test still inspects the model after the player has given it up.
        var res = player.ActRes!;
        Assert.Equal([player], announced);
        Assert.Equal(("OnLinePlayer_100", ModelStage.Spot), (res.RootGO.Name, res.RootTransform.Position));
        Assert.Equal(layer, player.Trans!.FindDeep("Bone002")!.Object.Layer);
        Assert.True(player is { Smr.Enabled: true, ActStateControl.Enabled: true, IsShowHUDName: true });
        Assert.Equal(isOwn, player.aiAgent is PlayerAIAgent);

        Registry.DestroyEntity(player, saveHud: false, saveAi: true);

        Assert.True(player is { IsEntityCreated: false, ActEntity: null, propOnAct: null, IsShowHUDName: false });
        // The model goes back to the pool. The AI is saved, but only the own player has one here,
        // hence isOwn.
        Assert.Equal((true, isOwn), (res.IsRecycled, player.aiAgent != null));
        Assert.Empty(stage.Errors);
    }

    /// <summary>
    /// The destruction comes before the first frame in one case and in the middle of the load in
    /// the other.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(4)]
    public void A_model_destroyed_while_loading_never_shows_and_holds_nothing(int frames)
    {
        var player = stage.StartPlayer();
        stage.Game.Step(frames: frames);
        // Guards the test: if the build were already finished, no load would be interrupted.
        Assert.False(player.IsEntityCreated);
        Registry.DestroyEntity(player, false, false);
        stage.Settle();

        Assert.DoesNotContain(stage.Pool.ActorRootTrans.Object.GetAll<Renderer>(), static renderer => renderer.Enabled);
        // The description was loaded for a player that is gone, so no reference to it may remain.
        Assert.Equal(0, ScriptableObjLab.Instance.GetResLoader("actor/config/entity_1.bndl")!.RefCount);
        Assert.False(player.IsEntityCreated);
    }

    /// <summary>
    /// The second body belongs to another skeleton and the third does not exist. Both leave
    /// "man_a0" in place, with an error that names the cause.
    /// </summary>
    [Theory]
    [InlineData("man_b0", "man_b0", null)]
    [InlineData("beast_b0", "man_a0", "avatar数据与骨骼不匹配")]
    [InlineData("man_lost0", "man_a0", "actor/part/part_man_lost0.bndl")]
    public void An_unusable_body_leaves_the_old_one_on_at_the_build_and_later(string body, string worn, string? error)
    {
        // One player meets the bad body during its build, the other after it, and both must end up
        // in the same clothes.
        var early = stage.BuildPlayer(data => data.bodyName = body);
        var late = stage.BuildPlayer();
        // The first argument is the head and the second the body; null leaves that part as it is.
        // PartNameArray lists them the other way round, body first.
        late.EntityCreater!.ChangeModel(null, body);
        stage.Settle();

        Assert.All([early, late], player => Assert.Equal([worn, "man_a1"], player.ActRes!.PartNameArray));
        Assert.All([early, late], static player => Assert.True(player.Smr!.Mesh.Exists()));
        // One line for each of the two players. Without errors the check below has nothing to go
        // through, so the null text is not used.
        Assert.Equal(error == null ? 0 : 2, stage.Errors.Count());
        Assert.All(stage.Errors, line => Assert.Contains(error!, line));
    }

    [Fact]
    public void The_last_change_of_clothes_wins_also_during_a_load()
    {
        var player = stage.StartPlayer();
        // Waits until the skin of the old parts is in the pool, so the change comes when that work
        // is already done.
        stage.Game.StepUntil(() => stage.Pool.GetSkin(["man_a0", "man_a1"]) != null);
        player.EntityCreater!.ChangeModel("man_b1", null);
        stage.Settle();
        Assert.Equal(["man_a0", "man_b1"], player.ActRes!.PartNameArray);

        player.EntityCreater.ChangeModel("man_b1", "man_gold0");
        // Goes back to the body still worn, while the change to "man_gold0" is pending. The
        // pending one must not win.
        player.EntityCreater.ChangeModel("man_b1", "man_a0");
        stage.Settle();
        Assert.Equal(["man_a0", "man_b1"], player.ActRes.PartNameArray);
    }

    /// <summary>
    /// In the last case the rule that turns "malemage" into "blade" matches inside "femalemage" and
    /// leaves "fe" in front. No further rule runs, so "femaleblade" stays as it is.
    /// </summary>
    [Theory]
    [InlineData("malemage_x0", "blade_x0")]
    [InlineData("femaleblade_x0", "mage_x0")]
    [InlineData("femalemage_femaleblade", "feblade_femaleblade")]
    public void Part_names_are_converted_by_the_first_rule_that_matches(string name, string converted) =>
        Assert.Equal(converted, PartNames.ConvertName(name));

    /// <summary>
    /// The cases lack, in turn, the entity description, the skeleton with its animator, a texture
    /// and the list of parts. The second case expects two lines because two assets are missing.
    /// </summary>
    [Theory]
    [InlineData(7, "actor/config/entity_7.bndl")]
    [InlineData(8, "bone_ghost.bndl", "atrl_charactor_ghost.bndl")]
    [InlineData(9, "actor/tex/lost.bndl")]
    [InlineData(10, "entityID:10")]
    public void Missing_content_is_logged_once_and_does_not_hold_up_the_loading_screen(uint entity, params string[] missing)
    {
        stage.InstallEntity(8, "ghost", "ghost0");
        stage.InstallPart("ghost0", "plain");
        stage.InstallEntity(9, "man", "man_bare0");
        stage.InstallPart("man_bare0", "lost");
        stage.InstallEntity(10, "man");
        Registry.StartLoadingCheck();
        Registry.AppendToLoadingCheckList(stage.StartPlayer(data => data.EntityID = entity));
        Registry.FinishLoadingCheckAppending();
        // The player is still loading, so the check is not complete yet.
        Assert.Equal(0, Registry.CheckLoading());

        stage.Settle();

        // Compares in order and by number, so an additional error line also fails the test.
        Assert.Equal(missing, stage.Errors, static (name, line) => line.Contains(name));
        // A failed build counts as done; otherwise the loading screen would wait for it forever.
        Assert.Equal(1, Registry.CheckLoading());
        // A broken entity must not block the builds that come after it.
        Assert.True(stage.BuildPlayer().IsEntityCreated);

        // The cache now knows the failure; a second actor still logs only one line for each missing part.
        stage.StartPlayer(data => data.EntityID = entity);
        stage.Settle();
        Assert.Equal(2 * missing.Length, stage.Errors.Count());
    }

    /// <summary>
    /// The morph state in the settings is 1 for the own player and stays 0 for others, while the
    /// task itself passes through the same states for both.
    /// </summary>
    [Theory]
    [InlineData(true, 1)]
    [InlineData(false, 0)]
    public void A_morph_moves_its_task_along_and_flags_only_the_own_player(bool isOwn, int flag)
    {
        stage.InstallEntity(2, "man", "man_gold0");
        var player = stage.BuildPlayer(static data => data.bodyName = "man_b0", isOwn);
        (player.transTask = new TransformTask { state = TryTrans }).SetTargetID(2);

        stage.Start(player);
        Assert.Equal(Loading, player.transTask.state);
        stage.Settle();
        Assert.Equal((TransFinish, flag), (player.transTask.state, GameSetting.GetMorphState()));
        // The target's single part replaces the player's clothes, including the body set in the
        // data.
        Assert.Equal(["man_gold0"], player.ActRes!.PartNameArray);

        player.transTask.state = TryTransBack;
        stage.Start(player);
        stage.Settle();
        Assert.Equal((TransformTask.ETransTaskState.Wait, 0), (player.transTask.state, GameSetting.GetMorphState()));
        // After the way back the body from the data is worn again, together with the entity's
        // usual head.
        Assert.Equal(["man_b0", "man_a1"], player.ActRes.PartNameArray);
    }

    /// <summary>
    /// A morphed figure shows neither weapon nor ornament but keeps its buff. Each text is expected
    /// twice, before hiding and after showing again, whether or not a rebuild runs in between.
    /// </summary>
    [Theory]
    [InlineData(false, false, "sword, 2 renderers, 1 buff, 1 ornament")]
    [InlineData(false, true, "sword, 2 renderers, 1 buff, 1 ornament")]
    [InlineData(true, false, ", 2 renderers, 1 buff, 0 ornament")]
    [InlineData(true, true, ", 2 renderers, 1 buff, 0 ornament")]
    public void A_hidden_figure_leaves_nothing_behind_and_comes_back_whole(bool isMorphed, bool isRebuilt, string whole)
    {
        GameSetting.SetShowFX(1);
        stage.InstallOrnaments();
        // Buff 1 plays effect 1, the spark, so that it can be told from the ring of the ornament.
        var buffs = new BuffEContCS_Assemble { buffEContCSList = { new() { id = 1, lastFx = 1 } } };
        stage.Content.LoadTables(BuffTable.LoadData, buffs);
        var player = stage.BuildPlayer(static data => data.mainHandName = "sword");
        player.AddBuff([new PBuffInfo { buffId = 1 }]);
        if (isMorphed) (player.transTask = new TransformTask { state = TryTrans }).SetTargetID(ModelStage.Man);
        stage.Start(player);
        stage.Settle();
        // Also an ornament that is put on during the morph.
        player.ActData.FantasyId = 2;
        player.OnChangeFantasyState();
        stage.Settle();
        Assert.Equal(whole, Shown());

        player.UpdateModelState(isHide: true);
        // Starts a rebuild of the hidden figure; the finished model must not appear by itself.
        if (isRebuilt) stage.Start(player);
        stage.Settle();
        Assert.Equal(", 0 renderers, 0 buff, 0 ornament", Shown());

        player.UpdateModelState(isHide: false);
        stage.Settle();
        Assert.Equal(whole, Shown());

        string Shown() => $"{string.Concat(stage.ShownWeapons)}, "
            + $"{player.ActEntity!.GetAll<Renderer>().Count(static renderer => renderer.Enabled)} renderers, "
            + $"{Playing("spark").Count} buff, {Playing("ring").Count} ornament";
    }

    [Fact]
    public void A_career_that_changes_while_the_player_is_hidden_shows_afterwards()
    {
        var player = stage.BuildPlayer();
        player.UpdateModelState(isHide: true);
        player.ActData.EntityID = 2;
        player.ChangeEntity();
        // No build is requested while the player is hidden. The value turns from -1 to 0 once it
        // shows, and EntityID still names the old entity because the new build has not run.
        Assert.Equal(-1, Registry.GetEntityCreateRequest(player));
        player.UpdateModelState(isHide: false);
        Assert.Equal((ModelStage.Man, 0), (player.EntityID, Registry.GetEntityCreateRequest(player)));
    }

    /// <summary>
    /// Entity 7 has no description, so neither a morph nor a disguise into it can succeed.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_disguise_that_cannot_be_built_gives_way_to_the_own_shape(bool isMorph)
    {
        var player = stage.BuildPlayer(isOwn: true);
        player.CrossDressId = 1;
        Registry.StartLoadingCheck();
        Registry.AppendToLoadingCheckList(player);
        Registry.FinishLoadingCheckAppending();
        if (isMorph) (player.transTask = new TransformTask { state = TryTrans }).SetTargetID(7);
        else (player.trankCrossDess = new TransformTask { state = TryCrossDress }).SetTargetID(7);

        stage.Start(player);
        stage.Settle();
        Assert.Contains("entity_7", Assert.Single(stage.Errors));
        // The failure requests another build, so the loading check still waits. This differs from
        // a player's own broken entity, where the failure completes the check.
        Assert.Equal((0, 0), (Registry.GetEntityCreateRequest(player), Registry.CheckLoading()));

        // This second start must succeed without the test clearing the task, so the failed attempt
        // has to give it up.
        stage.Start(player);
        stage.Settle();
        Assert.True(player.IsEntityCreated);
    }

    [Fact]
    public void Wings_take_their_owners_layer_and_a_dragon_its_speed_and_target()
    {
        var owner = stage.BuildPlayer(isOwn: true);
        // Target and speed are set before the dragon is created, and it is expected to take both
        // from its owner.
        owner.SkillTarget = 77;
        owner.ActData.MoveSpeed = 6;

        var wings = stage.Start(Registry.CreateWing(owner.GUID, (int)ModelStage.Man)!);
        var dragon = stage.Start(Registry.CreateDragon(900, owner.GUID, ModelStage.Man, Vector3.One, 0));
        stage.Settle();

        // The wings follow the own player onto its layer, but the dragon stays on the layer of
        // other actors although it has the same owner.
        Assert.Equal((Layers.Player, Layers.Actor), (wings.InnerGO!.Layer, dragon.InnerGO!.Layer));
        Assert.Equal((77u, 6f), (dragon.SkillTarget, dragon.Speed));
    }
}
