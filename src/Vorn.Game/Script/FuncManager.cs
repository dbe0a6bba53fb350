/*
 * Combines the server's feature list with script overrides, and keeps the running activities
 * beside them. Init registers the message handlers, which update these collections and then
 * announce the change through the notification bus. IsOpened gives the effective state, with an
 * override winning over the server, and the update methods consult it so that they don't announce
 * a change that an override hides. Reset empties the data but leaves the handlers registered;
 * Destroy removes them and drops the shared instance.
 */
using System.Runtime.CompilerServices;
using CusProtobuf;
using Vorn.Net;
using Vorn.Script;

namespace Vorn.Core;

/// <summary>
/// Tracks which features ("funcs") are unlocked for this role and which activities are running. The server decides, but
/// scripts can override the state of individual features.
/// </summary>
public sealed class FuncManager
{
    readonly HashSet<int> serverOpenFuncSet = [];
    /// <summary>
    /// Holds overrides only. A missing key means that the server decides, whereas a stored false
    /// forces the feature closed.
    /// </summary>
    readonly Dictionary<int, bool> clientFuncDict = [];
    readonly Dictionary<int, POpenActivity> activityDict = [];
    readonly MessageHandlers handlers;

    /// <summary>
    /// Only pairs the messages with their methods; Init registers the pairs and Destroy removes
    /// them.
    /// </summary>
    public FuncManager() => handlers = new MessageHandlers(
        (EProtocol.FuncInitRsp, OnReceiveFuncInitRsq),
        (EProtocol.FuncOpenRsp, OnReceiveFuncOpenRsp),
        (EProtocol.FuncCloseRsp, OnReceiveFuncCloseRsp),
        (EProtocol.ActivityOpenListRsp, OnReceiveActivityOpenRsp));

    [ForScripts]
    public static FuncManager Instance => Shared.Of<FuncManager>();

    static NotificationManager Bus => NotificationManager.Instance;

    public void Init() => handlers.Register();

    public void Reset() => ClearOpenFuncList();

    public void Destroy()
    {
        // Unregistered first, so that messages stop reaching this instance before it ceases to be
        // the shared one.
        handlers.Remove();
        Shared.Forget<FuncManager>();
    }

    /// <summary>
    /// Drops the scripts' overrides along with the server's data, and posts no notification, so
    /// listeners aren't told.
    /// </summary>
    [ForScripts]
    public void ClearOpenFuncList()
    {
        serverOpenFuncSet.Clear();
        clientFuncDict.Clear();
        activityDict.Clear();
    }

    /// <summary>Features forced open by scripts, then all that the server opened (even if forced closed).</summary>
    [ForScripts]
    public int[] GetOpenFuncList() =>
    [
        .. clientFuncDict.Where(pair => pair.Value && !serverOpenFuncSet.Contains(pair.Key)).Select(static pair => pair.Key),
        .. serverOpenFuncSet,
    ];

    /// <summary>
    /// If the server opened feature 5 and a script stored false for it, this returns false; once
    /// the override is removed, it returns true.
    /// </summary>
    [ForScripts]
    public bool IsOpened(int funcId) => clientFuncDict.TryGetValue(funcId, out var forced) ? forced : IsServerFuncOpen(funcId);

    [ForScripts]
    public bool IsServerFuncOpen(int funcId) => serverOpenFuncSet.Contains(funcId);

    /// <param name="state">Null removes the override, so the server's state applies again.</param>
    [ForScripts]
    public void SetClientFuncState(int funcId, bool? state)
    {
        if (state is { } forced) clientFuncDict[funcId] = forced;
        else clientFuncDict.Remove(funcId);
        // Computed afresh, since removing an override may leave the feature open or closed. Posted
        // even if the effective state didn't change.
        Bus.PostMessage(IsOpened(funcId) ? ENotificationInfo.MainIconStateShow : ENotificationInfo.MainIconStateHide, funcId);
    }

    public bool IsActivityOpen(int activityId) => activityDict.ContainsKey(activityId);

    /// <param name="isNew">The feature is unlocked for the first time.</param>
    public void UpdateOpenFunc(int funcId, bool isNew)
    {
        // Recorded even when an override keeps the feature closed, so that the server's state is
        // right once the override is removed.
        serverOpenFuncSet.Add(funcId);
        if (!IsOpened(funcId)) return;
        Bus.PostMessage(ENotificationInfo.SYSTEM_FUNC_OPEN_MSG, funcId);
        // A first unlock posts both messages, the general one first.
        if (isNew) Bus.PostMessage(ENotificationInfo.SYSTEM_FUNC_FIRST_OPEN_MSG, funcId);
    }

    public void UpdateCloseFunc(int funcId)
    {
        serverOpenFuncSet.Remove(funcId);
        // A feature that a script forces open stays open, so no closing message is sent for it.
        if (!IsOpened(funcId)) Bus.PostMessage(ENotificationInfo.SYSTEM_FUNC_CLOSE_MSG, funcId);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveFuncInitRsq(int id, byte[] body) // sic
    {
        // Adds to the set without removing anything; features leave it only through a close
        // message or a clear. One command announces the whole batch.
        serverOpenFuncSet.UnionWith(ProtobufTool.PDeserialize<FuncInitRsp>(body).openFuncs);
        Bus.PostCommand(NoticeCommand.SYSTEM_FUNC_INIT_MSG);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveFuncOpenRsp(int id, byte[] body)
    {
        var opened = ProtobufTool.PDeserialize<FuncOpenRsp>(body);
        // Only the value 1 marks a first unlock.
        UpdateOpenFunc(opened.funcId, opened.isNewFunc == 1);
    }

    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveFuncCloseRsp(int id, byte[] body) =>
        UpdateCloseFunc(ProtobufTool.PDeserialize<FuncCloseRsp>(body).funcId);

    [MethodImpl(CodePatch.Replaceable)]
    public void OnReceiveActivityOpenRsp(int id, byte[] body)
    {
        var open = ProtobufTool.PDeserialize<ActivityOpenListRsp>(body).activityList;
        // The message holds the full list, so activities absent from it end here. It is parsed
        // before the clear, so a parsing exception leaves the old list intact. If an id occurs
        // twice, the last entry wins.
        activityDict.Clear();
        foreach (var activity in open) activityDict[activity.activityId] = activity;
        Bus.PostCommand(NoticeCommand.ACTIVITY_UPDATE);
    }
}
