/*
 * Defines the debug commands as data: a group, a caption, a format string and the text typed for
 * up to two arguments. OverlayCommands creates the list once, draws the rows of the chosen group
 * and writes the typed text back into them. To add a command, add a row to CreateAll; a new group
 * also needs an enum value before Max and a caption at the same position in Groups.
 */
using System.Collections.Immutable;

namespace Vorn.Core;

/// <summary>Command groups of the debug overlay; each has its own button.</summary>
public enum EGMType
{
    /// <summary>
    /// The values count up from 0 and serve as indexes into Groups, so Actor must stay first and
    /// the order must match the captions.
    /// </summary>
    Actor,
    Item,
    Teleport,
    Task,
    Daily,
    Create,
    Unlock,
    /// <summary>
    /// Equals the number of groups, 7, and no command uses it.
    /// </summary>
    Max,
}

/// <summary>A debug overlay command and the arguments typed for it. It is sent to the server as a chat message.</summary>
public sealed class GMDeltail(EGMType gmType, string buttonname, string command) // sic
{
    public EGMType gmType { get; } = gmType;
    public string buttonname { get; } = buttonname;

    /// <summary>A format string with up to two argument placeholders, "{0}" and "{1}".</summary>
    public string command { get; } = command;

    /// <summary>Null if the command has no such placeholder.</summary>
    public string? inputCommand0 { get; set; } = command.Contains("{0}") ? "" : null;
    /// <summary>
    /// An empty string means an empty field, while null means no field. "#attr {0} {1}" starts with
    /// two empty strings, "#map {0}" with an empty string and null, and "#bothtime" with two nulls.
    /// The search is literal, so a placeholder such as "{0:D}" would get no field.
    /// </summary>
    public string? inputCommand1 { get; set; } = command.Contains("{1}") ? "" : null;

    /// <summary>Group captions, indexed by <see cref="EGMType"/>.</summary>
    internal static ImmutableArray<string> Groups { get; } = ["角色", "物品", "传送", "任务", "每日", "创建", "解锁"];

    /// <summary>
    /// Each call makes new objects, since the rows hold typed text. Rows of a group are shown in
    /// the order they have here.
    /// </summary>
    internal static List<GMDeltail> CreateAll() =>
    [
        new(EGMType.Actor, "提升角色等级", "#lvl {0}"),
        new(EGMType.Actor, "获得经验", "#exp {0}"),
        new(EGMType.Actor, "调整角色属性", "#attr {0} {1}"),
        new(EGMType.Actor, "alltotime", "#alltotime {0} {1}"),
        new(EGMType.Actor, "allcross", "#allcross {0}"),
        new(EGMType.Actor, "服务器时间", "#bothtime"),
        new(EGMType.Actor, "查看跨服等级", "#show_cross_lvl"),
        new(EGMType.Actor, "我要变强", "#power"),
        new(EGMType.Actor, "直接输入GM（别带#）", "#{0}"),
        new(EGMType.Item, "获得金币", "#gold {0}"),
        new(EGMType.Item, "获得泰坦币", "#diam {0}"),
        new(EGMType.Item, "充值", "#recharge {0}"),
        new(EGMType.Item, "获得钻石", "#bind_diam {0}"),
        new(EGMType.Item, "获得道具", "#item {0} {1}"),
        new(EGMType.Item, "获得翅膀", "#wing {0}"),
        new(EGMType.Item, "清空背包", "#clear_bag"),
        new(EGMType.Teleport, "传送到地图", "#map {0}"),
        new(EGMType.Teleport, "离开当前副本", "#leave"),
        new(EGMType.Task, "完并提指定任务", "#task_complete {0}"),
        new(EGMType.Task, "完并提所有任务", "#task_complete_all"),
        new(EGMType.Task, "放弃指定任务", "#task_del {0}"),
        new(EGMType.Task, "接到指定任务", "#task {0}"),
        new(EGMType.Daily, "每日限制重置", "#daily_limit_reset"),
        new(EGMType.Daily, "每周限制重置", "#weekly_limit_reset"),
        new(EGMType.Daily, "获得日常活跃度", "#vitality {0}"),
        new(EGMType.Daily, "复活本服boss", "#reliveboss 0"),
        new(EGMType.Create, "创建指定ID怪物", "#monster {0}"),
        new(EGMType.Create, "发送普通邮件", "#mail {0} {1}"),
        new(EGMType.Create, "发送带物品邮件", "#mailitem {0} {1}"),
        new(EGMType.Create, "发送系统聊天内容", "#schat {0}"),
        new(EGMType.Create, "发送带物品的系统聊天", "#schat_item {0} {1}"),
        new(EGMType.Create, "创建指定ID活动", "#startactivity {0}"),
        new(EGMType.Unlock, "解锁技能栏", "#openskill"),
        new(EGMType.Unlock, "解锁指定技能", "#openskillid {0}"),
        new(EGMType.Unlock, "解锁前n层铭文塔", "#runetower {0}"),
        new(EGMType.Unlock, "解锁某个功能", "#func {0}"),
        new(EGMType.Unlock, "解锁所有功能", "#all_func"),
    ];
}
