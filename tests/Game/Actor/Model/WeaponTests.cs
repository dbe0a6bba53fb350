/*
 * Follows weapons from request to hand and back to the pool, using players with loaded models.
 * Tests write weapon names into the actor's data or change them through propOnAct, let the stage
 * settle, and then look at the weapon objects under the pool's root. Weapons lists those in hand
 * and idle alike, while ShownWeapons leaves out the ones parked far away, so the difference
 * between the two shows what the pool keeps.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class WeaponTests : IDisposable
{
    readonly ModelStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_weapon_follows_the_hand_and_goes_back_to_the_pool_with_the_model()
    {
        var player = stage.BuildPlayer(static data =>
        {
            data.mainHandName = "sword";
            data.FowingLightId = -1;
        }, isOwn: true);
        // The player is moved without stepping the game, so it is LateUpdate alone that must bring
        // the sword along.
        player.Pos += Vector3.UnitZ;
        player.LateUpdate();

        var sword = Assert.Single(stage.Weapons);
        Assert.True(sword.Position.Near(player.Trans!.ToWorldPoint(ModelStage.HandOffset)));
        Assert.True(Vector3.Dot(sword.Forward, player.Trans.Forward) > 0.999f);
        Assert.Equal(Layers.Player, sword.Object.Layer);
        // The shader's default is 9, so a 1 here was written to the material after loading.
        Assert.Equal(1, sword.Object.Get<MeshRenderer>()!.Material!.GetFloat("_WaveRange"));

        ActorManager.Instance.DestroyActor(player);
        Assert.Empty(stage.ShownWeapons);
        stage.BuildPlayer(static data => data.mainHandName = "sword");
        // The same object comes back instead of a new copy, and its layer changes because this
        // player is not the local one.
        Assert.Equal((sword, Layers.Actor), (Assert.Single(stage.Weapons), sword.Object.Layer));
        Assert.Empty(stage.Errors);
    }

    [Theory]
    [InlineData("sword axe", "axe")]
    [InlineData("sword axe sword", "sword")]
    [InlineData("sword ", null)]
    public void Of_overlapping_changes_the_last_is_shown(string changes, string? shown)
    {
        var player = stage.BuildPlayer();
        // No frame runs between the changes, so their loads overlap. Splitting "sword " gives
        // "sword" and an empty name, and the empty one must leave the hand bare even though the
        // sword was asked for first.
        foreach (var name in changes.Split(' ')) player.propOnAct!.ChangePorp(EPropInstanceType.MainWeapon, name);
        stage.Settle();

        // SingleOrDefault throws on two shown weapons, so a leftover from an earlier change fails
        // the test too.
        Assert.Equal(shown, stage.ShownWeapons.SingleOrDefault());
    }

    [Fact]
    public void A_model_built_hidden_gets_its_weapon_when_it_is_shown()
    {
        var player = stage.StartPlayer(static data => data.mainHandName = "sword");
        // Set after the build was started but before any frame, so the model finishes loading
        // while hidden. The check below expects an entity without any weapon holder.
        player.IsHideModel = true;
        stage.Settle();
        Assert.True(player is { IsEntityCreated: true, Smr.Enabled: false, propOnAct: null });

        // The second showing matters as well: a weapon put away by hiding must return.
        foreach (var hidden in new[] { false, true, false })
        {
            player.UpdateModelState(hidden);
            stage.Settle();
            Assert.Equal(hidden ? [] : ["sword"], stage.ShownWeapons);
        }
    }

    [Fact]
    public void An_empty_hand_holds_the_default_weapon_of_the_career()
    {
        var player = stage.BuildPlayer(static data => data.TypeID = ModelStage.Axeman);
        // Null and the empty string both fall back to the axe from the career table. The sword
        // between them makes the last case a real change back.
        foreach (var (wanted, shown) in new[] { (null, "axe"), ("sword", "sword"), ("", "axe") })
        {
            player.ActData.mainHandName = wanted;
            player.ChangePart();
            stage.Settle();
            Assert.Equal([shown], stage.ShownWeapons);
        }
    }

    [Fact]
    public void The_pool_keeps_three_idle_copies_and_none_from_before_a_reset()
    {
        var players = Enumerable.Range(0, 6).Select(_ => stage.BuildPlayer(static data => data.mainHandName = "sword")).ToList();

        // Five of six swords are returned and three stay idle; with the one still in hand that
        // makes 4.
        players[1..].ForEach(ActorManager.Instance.DestroyActor);
        stage.Settle();
        Assert.Equal(4, stage.Weapons.Count);

        // The last sword is in hand during the reset. When it is returned afterwards it must be
        // destroyed rather than kept, which also brings the prefab's reference count to 0.
        PropResManager.Instance.Reset();
        ActorManager.Instance.DestroyActor(players[0]);
        stage.Settle();
        Assert.Empty(stage.Weapons);
        Assert.Equal(0, PrefabLab.Instance.GetResLoader("actor/go/sword.bndl")!.RefCount);
    }

    [Fact]
    public void Requests_for_a_missing_weapon_leave_the_queue_and_a_later_one_tries_again()
    {
        var delivered = 0;
        void Request(int count)
        {
            // The callback counts deliveries, so a request that fails without calling back leaves
            // the count alone.
            for (var i = 0; i < count; i++) PropResManager.Instance.RequestProp(new ResRequest("club", (_, _) => delivered++));
            stage.Settle();
        }

        // All 256 requests fail because the weapon is not installed yet. Together they log one
        // error and deliver nothing, so the final count of 1 belongs to the request made after the
        // install.
        Request(256);
        stage.InstallWeapon("club");
        Request(1);

        Assert.Equal(1, delivered);
        Assert.StartsWith("[资源] 资源加载失败!(resPath:actor/goref/club.bndl)", Assert.Single(stage.Errors));
    }

    [Fact]
    public void A_weapon_for_a_missing_hand_is_logged_once_and_stays_hidden()
    {
        // The axe itself is installed; what is missing is the bone. The build runs 60 frames, so a
        // message logged per frame would break the Single check.
        stage.BuildPlayer(static data => data.offHandName = "axe");

        Assert.Contains("Bone004", Assert.Single(stage.Errors));
        Assert.Empty(stage.ShownWeapons);
    }
}
