using CusProtobuf;
using Vorn.Core;
using Vorn.Net;

namespace Vorn.World.Tests;

public sealed class SignInTests
{
    readonly TaskCompletionSource response = new();

    [Theory]
    [InlineData("User.register")]
    [InlineData("Server.list")]
    public void Web_request_without_a_response_ends_with_a_notice(string method)
    {
        using var stage = Delay(method);
        var client = stage.Start();
        client.FillLogin("Mira");
        stage.Wait(0.5);
        client.Tap("login_view", "register");
        stage.Wait(16);
        AssertNotice();

        // The response comes after all, which changes nothing.
        response.SetResult();
        stage.Wait(2);
        AssertNotice();
        Assert.False(NetworkManager.Instance.IsConnect);

        static void AssertNotice() =>
            Assert.Equal("Can't reach the server. Please try again later.", Panels.Read("login_view", "notice"));
    }

    [Fact]
    public void Late_response_to_an_earlier_attempt_does_not_replace_the_session()
    {
        using var stage = Delay("User.register");
        var client = stage.Start();
        client.FillLogin("Mira");
        stage.Wait(0.5);
        client.Tap("login_view", "register");
        client.Await<AuthRsp>(() => client.Tap("login_view", "sign_in"));
        client.WaitForPanel("create_view");

        var session = UserDataManager.Instance.Session;
        response.SetResult();
        stage.Wait(1);
        Assert.Equal(session, UserDataManager.Instance.Session);
    }

    WorldStage Delay(string method) => new() { WebDelay = called => called == method ? response.Task : Task.CompletedTask };
}
