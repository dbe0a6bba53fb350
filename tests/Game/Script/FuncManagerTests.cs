/*
 * Checks which features and activities FuncManager reports as open, and what it announces, when
 * server messages arrive. The constructor initialises the shared manager and subscribes to its
 * notifications, which collect in `received` as text. Receive serialises a message and hands it to
 * the network callbacks as though the server had sent it. Heard returns the collected text and
 * empties the list, so an assertion covers only what happened since the last call to it.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

public sealed class FuncManagerTests : IDisposable
{
    /// <summary>
    /// Initialisers run in the order written, so the stage exists before the manager singleton is
    /// fetched.
    /// </summary>
    readonly GameStage stage = new();
    readonly FuncManager manager = FuncManager.Instance;
    readonly List<string> received = [];

    public FuncManagerTests()
    {
        manager.Init();
        var bus = NotificationManager.Instance;
        foreach (var id in new[]
        {
            ENotificationInfo.SYSTEM_FUNC_FIRST_OPEN_MSG, ENotificationInfo.SYSTEM_FUNC_OPEN_MSG,
            ENotificationInfo.SYSTEM_FUNC_CLOSE_MSG,
            ENotificationInfo.MainIconStateShow, ENotificationInfo.MainIconStateHide,
        })
        {
            bus.AddMessage(id, (message, func) => received.Add($"{message}:{func}"));
        }
        bus.AddCommand("SYSTEM_FUNC_INIT_MSG", received.Add);
        bus.AddCommand("ACTIVITY_UPDATE", received.Add);
    }

    public void Dispose() => stage.Dispose();

    static void Receive(EProtocol id, Message message) =>
        NetworkEventManager.Instance.InvokeCallBack((int)id, ProtobufTool.PSerialize(message));

    string Heard()
    {
        var text = string.Join(" ", received);
        received.Clear();
        return text;
    }

    [Fact]
    public void Feature_open_and_close_is_notified_unless_the_scripts_defer_it()
    {
        var first = new FuncInitRsp();
        first.openFuncs.AddRange([1, 2]);
        Receive(EProtocol.FuncInitRsp, first);
        var more = new FuncInitRsp();
        more.openFuncs.AddRange([2, 3]);
        Receive(EProtocol.FuncInitRsp, more);
        Assert.Equal("SYSTEM_FUNC_INIT_MSG SYSTEM_FUNC_INIT_MSG", Heard());
        // The second list is merged into the first instead of replacing it, and the shared 2
        // appears once.
        Assert.Equal([1, 2, 3], manager.GetOpenFuncList());

        Receive(EProtocol.FuncOpenRsp, new FuncOpenRsp { funcId = 4 });
        Receive(EProtocol.FuncOpenRsp, new FuncOpenRsp { funcId = 5, isNewFunc = 0 });
        Receive(EProtocol.FuncCloseRsp, new FuncCloseRsp { funcId = 5 });
        Receive(EProtocol.FuncCloseRsp, new FuncCloseRsp { funcId = 9 });
        // With isNewFunc left unset, opening 4 gives both 77 and 76; with 0, opening 5 gives only
        // 77. Closing 9 is announced although it was never opened.
        Assert.Equal("77:4 76:4 77:5 78:5 78:9", Heard());

        manager.SetClientFuncState(6, false);
        manager.SetClientFuncState(7, true);
        Receive(EProtocol.FuncOpenRsp, new FuncOpenRsp { funcId = 6 });
        Receive(EProtocol.FuncCloseRsp, new FuncCloseRsp { funcId = 7 });
        // The client states yield one notification per feature, 125 for the hidden 6 and 124 for
        // the shown 7; the server's changes to them produce no 76, 77 or 78.
        Assert.Equal("125:6 124:7", Heard());
        Assert.Equal((false, true), (manager.IsOpened(6), manager.IsServerFuncOpen(6)));
        // The forced 7 comes before the server's features, and 6 is listed because the server has
        // it open, even though IsOpened(6) is false.
        Assert.Equal([7, 1, 2, 3, 4, 6], manager.GetOpenFuncList());
        manager.SetClientFuncState(6, null);
        manager.SetClientFuncState(7, null);
        // Null removes the override, so each feature falls back to the server's state: 6 appears
        // and 7 disappears.
        Assert.Equal("124:6 125:7", Heard());

        manager.Reset();
        Assert.Empty(manager.GetOpenFuncList());
    }

    [Fact]
    public void Activities_are_active_while_in_the_latest_list()
    {
        var list = new ActivityOpenListRsp();
        foreach (var id in new[] { 1, 2, 2 }) list.activityList.Add(new POpenActivity { activityId = id });
        Receive(EProtocol.ActivityOpenListRsp, list);
        Assert.True(manager.IsActivityOpen(1) && manager.IsActivityOpen(2) && !manager.IsActivityOpen(3));
        // Each list replaces the one before, so an empty one closes everything.
        Receive(EProtocol.ActivityOpenListRsp, new ActivityOpenListRsp());
        Assert.False(manager.IsActivityOpen(1));
        Assert.Equal("ACTIVITY_UPDATE ACTIVITY_UPDATE", Heard());

        // Destroy must detach the network callback, or this message would add another
        // ACTIVITY_UPDATE.
        manager.Destroy();
        Receive(EProtocol.ActivityOpenListRsp, list);
        Assert.Equal("", Heard());
    }
}
