/*
 * Resolves each text in two steps: a line of the package's tip file if the file has been read and
 * is long enough, otherwise a constant compiled into the class. Init fills the shared instance's
 * array, and the static properties pass their line number and constant to Text, which chooses
 * between them at every access. A text read before Init is therefore the built-in one, and the
 * same property can return the file's version later. Only the timeout message goes to the text
 * table first.
 */
using Vorn.Engine;

namespace Vorn.Core;

/// <summary>
/// Strings shown before scripts and tables are loaded. The package's tip file supplies localised strings, one per line;
/// missing lines fall back to the built-in Chinese ones.
/// </summary>
public sealed class GameTips
{
    const string Ch_Loading_Req = "正在获取前往Ardelune的许可…";
    const string Ch_Loading_Update = "游戏资源更新中";
    const string Ch_Loading_Finish = "一切已经就绪，准备好进入Ardelune吧";
    const string Ch_Warning = "抵制不良游戏，拒绝盗版游戏。注意自我保护，谨防上当受骗。#n适度游戏益脑，沉迷游戏伤身。合理安排时间，享受健康生活。";
    const string Ch_New_Version_Tip = "勇士，准备好进入Ardelune吧";
    const string Ch_Cur_version = "当前版本:{0}";
    const string Ch_Target_Version = "最新版本:{0}";
    const string Ch_Tip_Title = "提示";
    const string Ch_Sure_Title = "确定";
    const string Ch_Memory = "非常抱歉，检测到您的设备存储空间不足，#n请清理合适的空间以运行游戏";
    const string Ch_ResHotFail = "资源获取失败，请重新再请求";
    const string Ch_PhpFile = "资源获取失败，请重新再请求";
    const string Ch_NoNetwork = "网络连接失败，请检查网络环境后,重新启动游戏。";
    const string Ch_HotRes = "正在解析资源，不消耗流量。";
    const string Ch_ForceRes = "亲爱的冒险家，当前游戏版本有重大优化。#n请点击确定下载新的安装包并按提示安装，#n享受更好的游戏世界。";
    const string CH_RepairRes = "正在修复本地资源";
    const string Ch_OpInfoFail = "获取信息列表失败，请检查网络重新尝试";
    const string Ch_ResLoad = "正在玩命加载游戏资源...";
    const string Ch_ResLoadOpInfo = "正在获取信息列表";
    const string Ch_ResLoadInfo = "正在获取资源列表";
    const string Ch_InfoFail = "获取资源列表失败，请检查网络重新尝试";
    const string Ch_ResVersionReq = "正在获取版本信息";

    /// <summary>A tip file with fewer lines than this is ignored entirely.</summary>
    const int MinLineCount = 12;

    const int TimeoutTextId = 7599;

    /// <summary>
    /// Stays empty until Init finds a tip file, which makes Text choose the built-in strings.
    /// </summary>
    string[] tipArray = [];

    public static GameTips Instance => Shared.Of<GameTips>();

    /// <summary>
    /// The number is the zero-based line in the tip file, so these numbers and the file's line
    /// order must change together.
    /// </summary>
    public static string Loading_Req => Text(0, Ch_Loading_Req);
    public static string Loading_Update => Text(1, Ch_Loading_Update);
    public static string Loading_Finish => Text(2, Ch_Loading_Finish);
    public static string Warning => Text(3, Ch_Warning);
    public static string New_Version_Tip => Text(4, Ch_New_Version_Tip);

    /// <summary>{0} is the version.</summary>
    public static string Cur_version => Text(5, Ch_Cur_version);

    /// <inheritdoc cref="Cur_version"/>
    public static string Target_Version => Text(6, Ch_Target_Version);
    public static string Tip_Title => Text(7, Ch_Tip_Title);
    public static string Sure_Title => Text(8, Ch_Sure_Title);
    public static string Memery => Text(9, Ch_Memory); // sic
    public static string ResHotFail => Text(10, Ch_ResHotFail);
    public static string PhpFile => Text(11, Ch_PhpFile);
    public static string NoNetwork => Text(12, Ch_NoNetwork);
    public static string DealRes => Text(13, Ch_HotRes);
    public static string ForceResTip => Text(14, Ch_ForceRes);
    public static string VerifyRes => Text(15, Ch_HotRes);
    public static string RepairRes => Text(16, CH_RepairRes);
    public static string ResOpInfoFail => Text(17, Ch_OpInfoFail);
    public static string ResLoadTip => Text(18, Ch_OpInfoFail);
    public static string WaitingNetwork => Text(19, Ch_Loading_Update);
    public static string WaitingHotConnect => Text(20, Ch_ResLoad);
    public static string WaitingConnect => Text(21, Ch_ResLoad);
    public static string WaitingCheckConnect => Text(22, Ch_ResLoad);
    public static string ClearRes => Text(23, Ch_ResLoad);
    public static string ReconnectBtnTxt => Text(24, Ch_ResLoad);
    public static string LoadingOpInfoTip => Text(25, Ch_ResLoadOpInfo);
    public static string LoadingInfoTip => Text(26, Ch_ResLoadInfo);
    public static string LoadInfoFailTip => Text(27, Ch_InfoFail);
    public static string ResVersionReqTip => Text(28, Ch_ResVersionReq);

    /// <summary>
    /// Looked up in the text table rather than the tip file. A null or empty result, as when the
    /// table has no such text, falls back to NoNetwork.
    /// </summary>
    public static string LoadTimeoutTip => TextTable.GetTextByID(TimeoutTextId) is { Length: > 0 } text ? text : NoNetwork;

    /// <summary>Reads the tip file in the language of the built-in files. A missing file changes nothing.</summary>
    public void Init()
    {
        // Splitting keeps blank lines, so a blank line still counts towards the length and keeps
        // later lines at their numbers.
        if (App.Current.BuiltIn.Find<DataFile>(ResourcesPath.hot_tip) is { } file) tipArray = file.Text.Split('\n');
    }

    static string Text(int line, string builtIn)
    {
        var lines = Instance.tipArray;
        var text = lines.Length > Math.Max(line, MinLineCount - 1) ? lines[line] : builtIn;
        // A tip can't hold a real line break, because the file is split at those, so #n marks one
        // in both sources.
        return text.Replace("#n", "\n");
    }
}
