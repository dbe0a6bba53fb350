/*
 * Checks that tutorial steps, opened functions, experience and the timed gift reach the client,
 * also after a restart, a lost connection or a change of map. FinishTask completes task 1, on
 * which the opened function and the gift depend. Progress is then read from the initial messages
 * of a new sign-in or from the updates sent during play.
 */
using System.Numerics;
using CusProtobuf;

namespace Vorn.Server.Tests;

/// <summary>The world has the functions 4 and 5 and the tutorial steps 101 and 201. Task 1 opens 5 and promises a gift.</summary>
public sealed class ProgressTests : IDisposable
{
    readonly MapStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public async Task Known_steps_are_stored_once_and_outlive_the_server()
    {
        var mira = await stage.Join("Mira");
        // Reporting step 201 twice succeeds twice, but it is listed once after the restart. The
        // unknown step 7 is answered with errCode 1 and not stored.
        foreach (var step in (int[])[201, 201, 7]) mira.Request(new GuideCompleteReq { guideId = step });
        Assert.Equal([(201, 0), (201, 0), (7, 1)], mira.All<GuideCompleteRsp>().Select(static rsp => (rsp.guideId, rsp.errCode)));
        Assert.Equal([4], mira.Last<FuncInitRsp>().openFuncs);
        FinishTask(mira);
        Assert.Equal(5, Assert.Single(mira.All<FuncOpenRsp>()).funcId);

        stage.Restart();
        mira = await stage.Return("Mira");
        Assert.Equal([201], mira.Last<GuideInitRsp>().guideComplete);
        Assert.Equal([4, 5], mira.Last<FuncInitRsp>().openFuncs);
        // The gift was promised but not claimed, so it is still waiting after the restart.
        Assert.Equal(1, mira.Last<OnlineLotteryUpdateInfoRsp>().lotteryTimes);
        Assert.Empty((await stage.Join("Bo")).Last<GuideInitRsp>().guideComplete);
    }

    [Fact]
    public async Task Reconnect_and_sign_in_send_the_experience_gained_before()
    {
        var mira = await stage.Join("Mira");
        // Takes the connection away while the character stays, so the experience is gained with
        // nobody to send it to.
        stage.Server.Core.Sessions.Detach(mira);
        stage.Simulation.Experience.Give(mira.Character.Player, 5);
        stage.Wait(1);
        var returned = new RecordingClient(stage.Server, "Mira");
        returned.Request(new ReconnectReq { session = mira.Last<AuthRsp>().session });
        Assert.Equal(5, Assert.Single(returned.All<AddExpRsp>()).exp);

        mira = await stage.Return("Mira");
        // A full sign-in has the total in the role itself instead of a separate AddExpRsp.
        Assert.Equal(5, mira.Last<RoleInitRsp>().exp);
    }

    [Fact]
    public async Task Experience_gained_while_leaving_a_map_is_sent()
    {
        var mira = await stage.Join("Mira");
        // No step runs before the map changes, so the gain is still unsent when the character
        // leaves.
        stage.Simulation.Experience.Give(mira.Character.Player, 5);
        mira.ChangeMap(TestWorld.Dungeon);
        stage.Wait(1);
        Assert.Equal(5, Assert.Single(mira.All<AddExpRsp>()).exp);
    }

    [Fact]
    public async Task Gift_is_given_once_and_not_before_its_time()
    {
        var mira = await stage.Join("Mira");
        Assert.Equal(1, Claim());
        FinishTask(mira);
        Assert.Equal(10, mira.Last<OnlineLotteryUpdateInfoRsp>().dailyTime);
        // Drops earlier pack messages, so that the single one found below must be the gift.
        mira.Received.Clear();
        stage.Wait(9);
        Assert.Equal(1, Claim());
        stage.Wait(1);
        // The claims run in order: the first, ten seconds after the promise, succeeds and the
        // second is refused.
        Assert.Equal([0, 1], [Claim(), Claim()]);
        Assert.Equal(1002, Assert.Single(mira.All<CreatePackItemRsp>()).packItemList.Single().itemId);

        int Claim()
        {
            mira.Request(new OnlineLotteryReq());
            return mira.Last<OnlineLotteryRsp>().errCode;
        }
    }

    /// <summary>
    /// The character has to be at the destination of the task first, and the step lets the server
    /// notice the arrival before the request.
    /// </summary>
    void FinishTask(RecordingClient client)
    {
        client.Character.TeleportTo(new Vector3(30, 0, 1));
        stage.Wait(0.1);
        client.Request(new FinishTaskReq { taskId = 1 });
    }
}
