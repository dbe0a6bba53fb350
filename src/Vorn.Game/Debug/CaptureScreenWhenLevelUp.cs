using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text;
using Vorn.Engine;
using Vorn.UI;
using static System.FormattableString;

namespace Vorn.Core;

/// <summary>
/// A recorder for play tests, started from the debug overlay. For each level that the player reaches it saves a screenshot, and
/// notes the open functions, the tasks seen and the time taken. The notes are written when the game quits.
/// </summary>
public sealed class CaptureScreenWhenLevelUp : Component
{
    readonly StringBuilder moduleOpenInfo = new(), taskOpenInfo = new(), lastTimeInfo = new();

    /// <summary>The ids of the tasks that were seen in each state since the last level-up.</summary>
    readonly List<int> acceptTaskList = [], progressTaskList = [], finishTaskList = [];

    string path = "";

    /// <summary>Game time in seconds at which the recording began, and of the last level-up (0 before the first).</summary>
    float startTime, lastTime;

    [MethodImpl(CodePatch.Replaceable)]
    public void OnLevelUp(string command)
    {
        if (ActorManager.Instance.Player is not { } player) return;
        // The actor's record receives the new level later.
        var level = (int)player.ActData.Level + 1;
        RecordOpenedModule(level);
        RecordTask(level);
        RecordPassTime(level);
        Start(CaptureByScreen(level.ToString(CultureInfo.InvariantCulture)));
    }

    protected override void OnFirstFrame()
    {
        startTime = App.Clock.Time;
        var dirName = App.Clock.LocalNow.Date.ToString("yyyy_MM_dd_HH_mm_ss", CultureInfo.InvariantCulture);
        // The installed package is read-only, so the folder goes beside the game's other files.
        path = $"{App.Files.PersistentPath}/{dirName}";
        new BusHandlers { Commands = [(NoticeCommand.PlayerLevelUp, OnLevelUp)] }.Register();
    }

    [MethodImpl(CodePatch.Replaceable)]
    protected override void OnUpdate()
    {
        Collect(TaskManager.Instance.GetAcceptableTask(), acceptTaskList);
        Collect(TaskManager.Instance.GetInProgressTask(), progressTaskList);
        Collect(TaskManager.Instance.GetFinishedTask(), finishTaskList);
    }

    protected override void OnQuit() => WriteInfos();

    static void Collect(List<TaskItem> tasks, List<int> ids)
    {
        foreach (var task in tasks)
        {
            if (!ids.Contains(task.taskID)) ids.Add(task.taskID);
        }
    }

    void RecordOpenedModule(int level)
    {
        moduleOpenInfo.Append(Invariant($"等级_{level}:"));
        foreach (var id in FuncManager.Instance.GetOpenFuncList())
        {
            if (FuncTable.GetFuncConfigByID((uint)id) is not { } function) continue;
            var title = function.title == 0 ? "" : TextTable.GetTextByID((int)function.title);
            moduleOpenInfo.Append(Invariant($" {id}{(string.IsNullOrEmpty(title) ? "" : "|")}{title}"));
        }
        moduleOpenInfo.AppendLine();
    }

    void RecordTask(int level)
    {
        taskOpenInfo.AppendLine(Invariant($"等级_{level}:"));
        Append("可接的任务:", acceptTaskList);
        Append("进行中的任务:", progressTaskList);
        Append("已完成的任务:", finishTaskList);

        void Append(string title, List<int> ids)
        {
            taskOpenInfo.Append('\t').Append(title).AppendJoin("", ids.Select(static id => Invariant($" {id}"))).AppendLine();
            ids.Clear();
        }
    }

    void RecordPassTime(int level)
    {
        var now = App.Clock.Time;
        var (total, sinceLast) = ((now - startTime) / 60, (now - lastTime) / 60);
        lastTimeInfo.AppendLine(Invariant($"等级_{level}: 绝对时间({total:F2}分)    相对时间({sinceLast:F2}分)"));
        lastTime = now;
    }

    IEnumerator<Wait?> CaptureByScreen(string name)
    {
        yield return Wait.EndOfFrame;
        var screenshot = App.RenderPipeline.ReadPixels(App.RenderPipeline.ScreenTarget);
        Write($"/{name}.png", App.Images.EncodePng(screenshot));
        screenshot.Destroy();
    }

    void WriteInfos()
    {
        if (path == "") return;
        Write("/模块开启记录.txt", Encoding.UTF8.GetBytes(moduleOpenInfo.ToString()));
        Write("/任务开启记录.txt", Encoding.UTF8.GetBytes(taskOpenInfo.ToString()));
        Write("/耗时记录.txt", Encoding.UTF8.GetBytes(lastTimeInfo.ToString()));
    }

    /// <summary>A file that can't be written is logged, and the others are still tried.</summary>
    void Write(string file, byte[] content) => App.Guard(() =>
    {
        App.Files.CreateFolder(path);
        App.Files.Write(path + file, content);
    });
}
