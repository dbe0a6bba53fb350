/*
 * Checks values behind the HUD at their limits: countdown text, the health comparison, boss
 * refresh times and the selection of worship statues. The first two are plain calls without a
 * stage. The boss and selection tests run on an ActorStage, whose Posts method runs an action and
 * returns the notifications it caused, so they check both the stored state and what listeners are
 * told.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class HudValueTests
{
    /// <summary>
    /// 3725.9 seconds is 1 hour (3600), 2 minutes (120) and 5.9 seconds, and the fraction is cut
    /// off. Hours may grow to three digits.
    /// </summary>
    [Theory]
    [InlineData(3725.9f, "in 01:02:05")]
    [InlineData(360000, "in 100:00:00")]
    [InlineData(0, "in 00:00:00")]
    public void Clock_rounds_down_and_does_not_wrap_hours(float seconds, string expected) =>
        Assert.Equal(expected, CountDownOverHeadComp.ChangeFloatTimeToDspTime(seconds, "in {0}"));

    /// <summary>
    /// A difference of 0.01 still counts as the same health, 0.011 does not. A maximum that is off
    /// by one is a change even when the current value matches.
    /// </summary>
    [Theory]
    [InlineData(100.01, 200, true)]
    [InlineData(100.011, 200, false)]
    [InlineData(100, 199, false)]
    public void Health_is_compared_with_a_tolerance(double current, double maximum, bool expected) =>
        Assert.Equal(expected, new HPState(100, 200).IsTheSame(current, maximum));

    [Fact]
    public void Boss_time_is_the_last_one_stored_and_goes_negative()
    {
        using var stage = new ActorStage();
        // NowTime is divided by 1000 to get the unit in which refresh times are stored.
        var (bosses, now) = (BossManager.Instance, TimeManager.Instance.NowTime / 1000);
        Assert.Equal(0, bosses.GetRefreshTime(3));

        var posts = stage.Posts(() =>
        {
            bosses.SetRefreshTime(3, now + 50);
            bosses.SetRefreshTime(3, now - 10);
        });

        // The second time is already past, yet it replaces the first and is announced as well.
        Assert.Equal(["BossRefreshTimeUpdate 3", "BossRefreshTimeUpdate 3"], posts);
        Assert.Equal(-10, bosses.GetRefreshTime(3));
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public void Statue_slot_outside_the_lists_is_empty(int slot)
    {
        // With one guild, slot 0 is the only valid one, so -1 and 1 lie just outside on either
        // side. The old signature shows whether a write reached the wrong guild.
        var guild = new PWorshipGuild { signature = "old" };
        var worship = new WorshipManager { guildList = [guild] };
        worship.SetStonePos([70]);
        worship.SetImageId([6001]);

        worship.SetSignature(slot, "new");

        Assert.Equal((Vector3.Zero, 0f), (worship.GetPosByStoneId(slot), worship.GetAngleByStoneId(slot)));
        Assert.Equal((null, 0, "old"), (worship.GetInfo(slot), worship.GetImageId(slot), guild.signature));
    }

    [Fact]
    public void Statue_is_deselected_beyond_the_seek_radius_once_it_is_gone_and_silently_on_leaving_the_map()
    {
        using var stage = new ActorStage();
        var worship = WorshipManager.Instance;
        worship.Init();
        stage.AddPlayer();
        // The statue stands exactly at the seek radius, which still counts as within reach.
        var statue = worship.currentSelectActor = stage.AddMonster(1, Config.playerAutoFindTargetDis);
        Assert.Empty(stage.Posts(worship.UpdateSelecActor));

        statue.Pos += Vector3.UnitX * 0.1f;
        Assert.Equal(["CancelSelectWorshipStone 0"], stage.Posts(worship.UpdateSelecActor));
        Assert.Null(worship.currentSelectActor);

        worship.currentSelectActor = stage.AddMonster(2);
        stage.Registry.DestroyActor(2);
        Assert.Equal(["CancelSelectWorshipStone 0"], stage.Posts(worship.UpdateSelecActor));

        // The statue is still out of range, but UpdateSelecActor isn't called here, so the command
        // alone has to clear the selection.
        worship.currentSelectActor = statue;
        Assert.Empty(stage.Posts(static () => NotificationManager.Instance.PostCommand(NoticeCommand.LeaveOutDoor)));
        Assert.Null(worship.currentSelectActor);
    }
}
