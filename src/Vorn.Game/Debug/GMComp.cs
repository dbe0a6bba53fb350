using System.Numerics;
using CusProtobuf;
using Vorn.Engine;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>
/// The debug overlay: figures, switches and the server's test commands, over the game. The server decides who gets it
/// (<see cref="Config.GmEnable"/>). While its panel is open the player's touches and keys are off.
/// </summary>
public sealed partial class GMComp : Component
{
    /// <summary>Seconds between two looks at the memory, which the host has to be asked for.</summary>
    const float MemoryInterval = 5;

    readonly List<GMDeltail> allGMList = GMDeltail.CreateAll();

    /// <summary>The page of commands is open, and of it one group or (-1) none.</summary>
    bool isShow;
    int chooseSub = -1;

    /// <summary>Only an invisible button is left that brings the overlay back.</summary>
    bool hideUI;
    bool detailsShown;
    bool hideMemory = true;
    bool profiling;
    Vector3 lightCorrection;
    string? gameStage;
    MemoryData? memoryData;
    float lastMemoryTime;
    LogViewer? reporter;

    /// <summary>The steps of the start-up, as <see cref="ENotificationInfo.GAME_STAGE"/> tells them.</summary>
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

    /// <summary>Closes the page of commands and lets the player's touches and keys through again.</summary>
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

    /// <summary>The server may take it away while the player can't reach or see the game for it.</summary>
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
        var package = new PackageForSend(EProtocol.ChannelChatReq, ProtobufTool.PSerialize(chat));
        NetworkManager.Instance.SendMessageToServer(package);
    }

    void OnGameStage(int id, object? stage)
    {
        gameStage = $"{stage}";
        CustomDebug.LogWarning(gameStage);
    }
}
