global using static Vorn.Core.StandInTypes;
using System.Collections.Frozen;
using Vorn.Engine;
using Vorn.UI;

// What of other subsystems the tables call, until it is built.
namespace Vorn.Core;

/// <summary>What the scripts answer about their table of texts.</summary>
static class StandInTexts
{
    static readonly FrozenDictionary<int, string> Texts = new Dictionary<int, string>
    {
        [5012] = "确定",
        [5013] = "取消",
        [7007] = "背包已满，无法拾取",
        [7026] = "该物品不属于你",
        [7054] = "您的设备内存较低，游戏可能无法流畅运行。",
        [7198] = "正在重新连接…",
        [7599] = "加载时间过长，请重试。",
        [7757] = "尚未达到进入条件",
        [8796] = "提示",
        [203103] = "提示",
        [218038] = "知道了",
        [310012] = "，请重新登录。",
        [310013] = "连接中断",
        [310016] = "没有网络",
        [310017] = "请检查网络后重试。",
        [310021] = "无法连接服务器，请重新登录。",
        [310023] = "连接中断",
        [310024] = "与服务器的连接已失效，请重新登录。",
        [310025] = "返回登录",
        [310027] = "经验",
        [310031] = "连接服务器失败，请稍后再试。",
        [310032] = "确定",
        [700131] = "坐骑可以让你更快到达目的地。",
        [700132] = "与伙伴组队，强大的敌人也不再可怕。",
        [700133] = "离开安全区前，记得修理你的装备。",
        [700134] = "地图上的传送点可以省去漫长的路途。",
        [700135] = "有些宝箱只在夜里出现。",
        [700136] = "公会成员每天都可以互相帮助。",
        [700137] = "留意怪物的动作，及时闪避。",
        [700138] = "镶嵌宝石能让旧装备焕发新生。",
        [700139] = "完成日常任务可以获得丰厚奖励。",
        [700140] = "累了就休息一下，Ardelune会等你回来。",
        [5000053] = "您的账号已在别处登录。",
    }.ToFrozenDictionary();

    public static string? Find(uint table, int id) => Texts.GetValueOrDefault(id);
}

/// <summary>Members that classes don't have yet. Each gives way to the real one as soon as there is one.</summary>
static class StandInMembers
{
    extension(LuaManager lua)
    {
        public Func<uint, int, TableDataReq[]?>? LuaGetCommonExlData => null;

        public Func<uint, int, string?>? LuaGetCommonExlString => StandInTexts.Find;
    }

    extension(NativeInterfaceHelp)
    {
        public static string GetPlatform() => App.Current.Shell.Call<string>("getPlatformId") ?? "";
    }

    extension(PathManager)
    {
        public static string ExcelPath(string fileName, bool withExtName) => $"exlfile/{fileName}{(withExtName ? ".bytes" : "")}";

        public static string UIFontPath(string fileName) => $"ui/fnt/{fileName}.bndl";
    }

    extension(ResourcesHelper)
    {
        public static void ChangeLanguage() { }
    }

    /// <summary>Reads plain files of the package. A table that it lacks counts as empty.</summary>
    public static string LoadTextFileAsset(
        this LoadController loader, string path, BaseDelegate<string, object?> doFinish, ResExtType extType, bool bDecrypt)
    {
        var file = App.Current.Files.Read($"{App.Current.Files.DataPath}!/assets/res/{path}.bytes") ?? [];
        loader.Delay(0, () => doFinish(path, file));
        return path;
    }

    public static void RemoveResRefDirectly(this FontLab fonts, string name) { }

    public static void ChangeLanguage(this UICompInstanceManager panels) { }

    public static void ChangeLanguage(this TimeManager time) { }

    public static void UpdateActorMaxShowCount(this ActorManager actors, int[]?[] arrInt) { }

    public static void UpdateActorModelMaxShowCount(this ActorManager actors, int count) { }
}

/// <summary>They are found here only as long as <see cref="Vorn.Core"/> has none of their name itself.</summary>
public static class StandInTypes
{
    public enum ResExtType
    {
        Lua,
        Excel,
        Proto,
        Art,
        Video,
    }
}

public sealed class FlynumManager
{
    public static FlynumManager Instance => Shared.Of<FlynumManager>();

    public void ChangeLanaguge() { } // sic
}

public sealed class MainIconManager
{
    public static MainIconManager Instance => Shared.Of<MainIconManager>();

    public void ChangeLanguage() { }
}
