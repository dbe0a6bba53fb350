using CusProtobuf;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.Core;

/// <summary>Requests the transfer of a travelling player to the goal's server, line and map.</summary>
static class MapTransfer
{
    const int MapClosedText = 7757;

    public static bool IsPlayerThere(in JumpPointInfo info) =>
        (info.serverID < 1 || CrossManager.Instance.EqualServerId(info.serverID, CrossManager.Instance.GetCurrentServerId()))
        && (info.lineIndex < 1 || DupDataManager.Instance.GetDupLine() == info.lineIndex)
        && info.dupID == LevelManager.Instance.CurrentDupID;

    public static void DoSendTransToServer(int dupID, int serverID, int lineIndex)
    {
        if (DupTable.GetDupConfigByID(dupID) is not { } map) CustomDebug.Log($"{dupID}地图未配置");
        else if (MapManager.Instance.CheckIsOpen(dupID) || map.dupGroup != 0) SendTransDupInfo(dupID, serverID, lineIndex);
        else WarningTextManager.Instance.Show(TextTable.GetTextByID(MapClosedText));
    }

    /// <summary>Records the start of a map change. Returns false, and logs it, if the last change was too recent.</summary>
    public static bool TryBegin()
    {
        if (LevelManager.Instance.CanTransferScene(true, Config.transferSceneTime)) return true;
        CustomDebug.Log("切图未完成,禁止发送切图操作");
        return false;
    }

    static void SendTransDupInfo(int dupID, int serverID, int lineIndex)
    {
        if (!TryBegin()) return;
        OpResLoadManager.Instance.SetOpResDownState(false);
        var request = new TransferSceneReq { sceneId = dupID, serverId = serverID, lineIndex = lineIndex };
        NetworkManager.Instance.Send(EProtocol.TransferSceneReq, request);
    }
}
