using Vorn.Core;

namespace Vorn.World.Tests;

/// <summary>Real clients against the real server, stepped together.</summary>
public sealed class SharedWorldTests
{
    [Fact]
    public void Players_see_each_other_once_after_map_changes_and_cut_connections()
    {
        using var stage = new WorldStage();
        var (mira, bo) = (stage.Join("Mira"), stage.Join("Bo", career: 2));
        AssertEachSeesTheOther();

        bo.ChangeMap(2001);
        stage.Wait(0.5);
        Assert.DoesNotContain("Bo", PlayersSeenBy(mira));
        bo.ChangeMap(1001);
        mira.CutAndReconnect();
        bo.CutAndReconnect(serverNotices: false);
        stage.Server.Player("Bo").Visit!.Character.TeleportTo(stage.Server.Player("Mira").Visit!.Character.Position);
        AssertEachSeesTheOther();
        Assert.Empty(mira.Errors.Concat(bo.Errors));

        void AssertEachSeesTheOther()
        {
            stage.Wait(1);
            Assert.Single(PlayersSeenBy(mira), "Bo");
            Assert.Single(PlayersSeenBy(bo), "Mira");
        }
    }

    static List<string> PlayersSeenBy(GameClient client) => client.Get(static () =>
        ActorManager.Instance.GetActorsByType(EActorType.OnLinePlayer)
            ?.Select(static actor => actor.ActData.NickName ?? "").ToList() ?? []);
}
