/*
 * Checks the values that UserDataManager derives when the player's name, title, experience or
 * level is set. The tests write through its properties and then read both those and
 * playerActorInfo, where the previous values are kept.
 */
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class UserDataTests : IDisposable
{
    readonly GameStage stage = new();
    readonly UserDataManager user = UserDataManager.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Title_is_prefixed_to_the_name_as_an_image()
    {
        Assert.Null(user.Session);
        user.NickName = "abc";
        Assert.Equal("abc", user.NickName);
        user.playerActorInfo.titleName = "t1";
        // The markup is built when NickName is read; Name below still holds the bare "abc".
        Assert.Equal("<color=#ffffff>[011#01#t1#s]abc</color>", user.NickName);
        // This title is in no table.
        user.title = -7;
        // An unknown title is stored as a number but leaves the title name as it was.
        Assert.Equal(("abc", "t1", -7), (user.playerActorInfo.Name, user.playerActorInfo.titleName, user.title));
    }

    [Fact]
    public void Exp_notifies_only_on_change_and_exp_and_level_keep_their_previous_values()
    {
        var notifications = 0;
        NotificationManager.Instance.AddCommand("PlayerExpChange", _ => notifications++);
        foreach (var exp in new[] { 5, 5, 9L }) user.Exp = exp;
        foreach (var level in new[] { 3, 4 }) user.Level = level;
        // From 0, the values 5, 5, 9 change twice, so two notifications are sent and the last
        // value before 9 is 5.
        Assert.Equal((2, 5, 9), (notifications, user.playerActorInfo.lastExp, user.Exp));
        Assert.Equal((3, 4), (user.playerActorInfo.LastLevel, user.Level));
        user.Level = 4;
        // Unlike a notification, LastLevel moves on every assignment: setting 4 again makes it 4,
        // not 3.
        Assert.Equal(4, user.playerActorInfo.LastLevel);
    }
}
