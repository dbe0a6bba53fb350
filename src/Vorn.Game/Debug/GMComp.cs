using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// The debug (GM) overlay: statistics, toggles and server test commands. The server enables it per player
/// (<see cref="Config.GmEnable"/>). Player input is disabled while its panel is open.
/// </summary>
public sealed partial class GMComp : Component
{
    /// <summary>Seconds between memory queries, each of which is a call to the host.</summary>
    const float MemoryInterval = 5;

    readonly List<GMDeltail> allGMList = GMDeltail.CreateAll();

    /// <summary>Whether the command page is open; chooseSub is its selected group, or -1.</summary>
    bool isShow;
    int chooseSub = -1;

    /// <summary>Hides everything except an invisible button that restores the overlay.</summary>
    bool hideUI;
    bool detailsShown;
    bool hideMemory = true;
    bool profiling;
    Vector3 lightCorrection;
    string? gameStage;
    MemoryData? memoryData;
    float lastMemoryTime;
    LogViewer? reporter;

    /// <summary>The start-up stages posted with <see cref="ENotificationInfo.GAME_STAGE"/>.</summary>
    public enum EStageType
    {
        Init,
        InitBeforeUpdateRes,
        CheckNetWork,
        StartCheckRes,
        ResUpdateFinish,
        InitAfterUpdateRes,
        ShowLoadingScreen,
        HideLoadingScreen,
        OnOpenLogin,
        LuaStart,
        Max,
    }

    /// <summary>Closes the command page and re-enables player input.</summary>
    public void Reset()
    {
        isShow = false;
        chooseSub = -1;
        InputManager.Instance.SetActive(true);
    }

    protected override void OnCreated()
    {
        CreateStyles();
        NotificationManager.Instance.AddMessage(ENotificationInfo.GAME_STAGE, OnGameStage);
        reporter = App.World.FindComponent<LogViewer>() ?? ReporterExpand.CreateReporter(Object);
    }

    /// <summary>The server may disable the overlay while it is blocking input or hiding the UI, so restore both.</summary>
    protected override void OnDisabled()
    {
        if (detailsShown) CloseDetails();
        if (hideUI) ShowUI();
    }

    protected override void OnDestroyed() =>
        NotificationManager.Instance.RemoveMessage(ENotificationInfo.GAME_STAGE, OnGameStage);

    static void SendCommand(GMDeltail row)
    {
        var chat = new ChannelChatReq { channelType = 1, content = new PChatContent { text = row.Text } };
        NetworkManager.Instance.Send(EProtocol.ChannelChatReq, chat);
    }

    void OnGameStage(int id, object? stage)
    {
        gameStage = $"{stage}";
        CustomDebug.LogWarning(gameStage);
    }
}
