using Vorn.Core;

namespace Vorn.Game.Tests;

public class GameTipsTests
{
    const string FirstLines = "0\n1\n2\n3\n4\n5\n6\n7\n8\n9\n10";

    // The first twelve texts come from the file together or not at all, the others one by one.
    [Theory]
    [InlineData(null, "提示", "资源获取失败，请重新再请求", "网络连接失败，请检查网络环境后,重新启动游戏。", "正在获取版本信息")]
    [InlineData(FirstLines, "提示", "资源获取失败，请重新再请求", "网络连接失败，请检查网络环境后,重新启动游戏。", "正在获取版本信息")]
    [InlineData(FirstLines + "\n11#na", "7", "11\na", "网络连接失败，请检查网络环境后,重新启动游戏。", "正在获取版本信息")]
    [InlineData(FirstLines + "\n\r\n12", "7", "\r", "12", "正在获取版本信息")]
    [InlineData(FirstLines + "\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n\n28", "7", "", "", "28")]
    public void Texts_come_from_the_packages_file_as_far_as_it_goes(
        string? file, string title, string twelfth, string thirteenth, string last)
    {
        using var stage = new ScreenStage(tips: file);
        Assert.Equal((title, twelfth, thirteenth, last), (GameTips.Tip_Title, GameTips.PhpFile, GameTips.NoNetwork, GameTips.ResVersionReqTip));
    }
}
