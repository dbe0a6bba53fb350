using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class UserDataTests : IDisposable
{
    readonly GameStage stage = new();
    readonly UserDataManager user = UserDataManager.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_title_stands_in_front_of_the_name_as_a_picture()
    {
        Assert.Null(user.Session);
        user.NickName = "abc";
        Assert.Equal("abc", user.NickName);
        user.playerActorInfo.titleName = "t1";
        Assert.Equal("<color=#ffffff>[011#01#t1#s]abc</color>", user.NickName);
        // No table knows this one.
        user.title = -7;
        Assert.Equal(("abc", "t1", -7), (user.playerActorInfo.Name, user.playerActorInfo.titleName, user.title));
    }

    [Fact]
    public void Experience_tells_of_changes_only_and_both_keep_what_was_before()
    {
        var told = 0;
        NotificationManager.Instance.AddCommand("PlayerExpChange", _ => told++);
        foreach (var exp in new[] { 5, 5, 9L }) user.Exp = exp;
        foreach (var level in new[] { 3, 4 }) user.Level = level;
        Assert.Equal((2, 5, 9), (told, user.playerActorInfo.lastExp, user.Exp));
        Assert.Equal((3, 4), (user.playerActorInfo.LastLevel, user.Level));
        user.Level = 4;
        Assert.Equal(4, user.playerActorInfo.LastLevel);
    }
}
