/*
 * Checks that the start-up texts come from the lines of a package file, with built-in defaults for
 * those it lacks.
 */
using Vorn.Core;

namespace Vorn.Game.Tests;

public class GameTipsTests
{
    const string FirstLines = "0\n1\n2\n3\n4\n5\n6\n7\n8\n9\n10";

    // The first twelve texts are read all or nothing; the rest are read individually.
    [Theory]
    [InlineData(null, "提示", "资源获取失败，请重新再请求", "网络连接失败，请检查网络环境后,重新启动游戏。", "正在获取版本信息")]
    [InlineData(FirstLines, "提示", "资源获取失败，请重新再请求", "网络连接失败，请检查网络环境后,重新启动游戏。", "正在获取版本信息")]
    [InlineData(FirstLines + "\n11#na", "7", "11\na", "网络连接失败，请检查网络环境后,重新启动游戏。", "正在获取版本信息")]
    [InlineData(FirstLines + "\n\r\n12", "7", "\r", "12", "正在获取版本信息")]
    [InlineData(FirstLines + "\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n28", "7", "", "", "28")]
    public void Tips_are_read_from_the_package_file_up_to_its_last_line(
        string? file, string title, string twelfth, string thirteenth, string last)
    {
        using var stage = new ScreenStage(tips: file);
        Assert.Equal((title, twelfth, thirteenth, last),
            (GameTips.Tip_Title, GameTips.PhpFile, GameTips.NoNetwork, GameTips.ResVersionReqTip));
    }
}
