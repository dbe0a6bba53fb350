/*
 * Checks when a morph or a costume makes a player ask for a new entity, and how the two give way
 * to each other. No model is loaded: Rebuilds looks for a create request in the registry, and
 * tests set the progress of a costume by hand where a load would have moved it on. The constructor
 * loads one morph and one costume and adds the own player, while other players are added by the
 * tests that need them.
 */
using CusProtobuf;
using Vorn.Core;
using static Vorn.Core.TransformTask.ETransTaskState;

namespace Vorn.Game.Tests;

public sealed class TransformationTests : IDisposable
{
    const uint Fox = 202, Villager = 3;

    readonly ActorStage stage = new();
    readonly Actor player;

    public TransformationTests()
    {
        // Morph 5 turns a player into entity 202. There is no row for morph 6, which the first
        // test uses as the unknown id.
        var morphs = new MorphECont_Assemble { morphEContList = { new() { id = 5, entityID = Fox } } };
        stage.Load(MorphTable.LoadData, morphs, new MorphSkillECont_Assemble());
        // Costume 1 lists its entity as the text "[3]", which is the Villager id that the
        // costume's target is compared with.
        stage.Load(CrossDressTable.LoadData,
            new ChangeClothesECont_Assemble { changeClothesEContList = { new() { id = 1, entityID2 = "[3]" } } });
        UserDataManager.Instance.roleType = 1;
        UserDataManager.Instance.Sex = 1;
        player = stage.AddPlayer();
    }

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(true, 5, true, "MorphChangeModel 5")]
    [InlineData(true, 0, false, "MorphChangeModel 0")]
    [InlineData(true, 6, false, "")] // no such morph
    [InlineData(false, 5, true, "")]
    public void Morph_is_built_once_and_announced_for_the_own_player(bool isOwn, int morph, bool rebuilds, string post)
    {
        var actor = isOwn ? player : stage.AddOtherPlayer(200);
        actor.ActData.ChModel = morph;

        Assert.Equal(rebuilds, Rebuilds(actor, actor.MorphChange));
        // The second call sees an unchanged morph, so it must request nothing, yet the own player
        // still posts. Morph 0 shows that the post does not depend on a rebuild.
        Assert.False(Rebuilds(actor, () => Assert.Equal(post, string.Concat(stage.Posts(actor.MorphChange)))));
        Assert.Equal(rebuilds, actor.IsInTransState());
    }

    [Theory]
    [InlineData(Loading)]
    [InlineData(TransFinish)]
    public void Morph_covers_a_costume_which_returns_afterwards(TransformTask.ETransTaskState costumeProgress)
    {
        StaticModuleFunc.TransCrossDress((int)player.GUID, 1);
        var costume = player.trankCrossDess!;
        // Stands for a costume still loading or already worn, and the saved setting below is made
        // to agree: 0 or 1.
        costume.state = costumeProgress;
        GameSetting.SetCrossDess(costumeProgress == TransFinish ? 1 : 0);

        // The morph takes over and the costume steps back, so starting the costume now requests
        // nothing. Ending the morph requests an entity again, with the costume's target back at 3.
        player.StartTrans(Fox);
        Assert.False(Rebuilds(player, player.StartCrossDress));
        Assert.Equal((TryTrans, TryCrossDressBack), (player.transTask!.state, costume.state));

        Assert.True(Rebuilds(player, player.TransBack));
        Assert.Equal((TryTransBack, TryCrossDress, Villager), (player.transTask.state, costume.state, costume.targetEntityID));
    }

    [Fact]
    public void Another_players_costume_ends_once_it_is_built()
    {
        var other = stage.AddOtherPlayer(200);
        StaticModuleFunc.TransCrossDress(200, 1);
        // While the costume has not reached TransFinish, ending it requests nothing; the same call
        // does so once the state is set.
        Assert.False(Rebuilds(other, other.TransCrossDresBack));
        other.trankCrossDess!.state = TransFinish;
        Assert.True(Rebuilds(other, other.TransCrossDresBack));
    }

    [Fact]
    public void Story_that_shows_the_player_again_restarts_no_ended_morph()
    {
        // The morph is started and ended without a frame between them, so its task has only been
        // told to go back when the story shows the player.
        player.StartTrans(Fox);
        player.TransBack();
        stage.Registry.ChangeActorShowStateByActorID(player.GUID, show: true);
        Assert.False(ActorEntityFactory.Instance.IsTransformTask(player));
    }

    /// <summary>
    /// Any older request is removed first, so an index of 0 or more afterwards can only come from
    /// the change. A negative index means that nothing is queued.
    /// </summary>
    bool Rebuilds(Actor actor, Action change)
    {
        stage.Registry.RemoveEntityCreateRequest(actor);
        change();
        return stage.Registry.GetEntityCreateRequest(actor) >= 0;
    }
}
