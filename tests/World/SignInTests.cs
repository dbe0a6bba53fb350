/*
 * Tests signing in when web responses are late or lost, when a script module fails, and when the
 * connection breaks. The stage asks WebDelay for a task before a web request completes, and a test
 * holds one method back by returning the task of the shared response field. Calling SetResult
 * releases it. The login panel is then driven by taps, and the panel, notice, session or message
 * box shows the outcome.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;
using Vorn.UI;

namespace Vorn.World.Tests;

public sealed class SignInTests
{
    /// <summary>
    /// xUnit creates the class anew for each test case, so this starts out incomplete. A test that
    /// doesn't complete it loses the held response for good.
    /// </summary>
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
        // A late registration must not go on to sign in behind the notice.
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
        // Signing in is another web method than the held one, so it gets through while the
        // registration is still open.
        client.Await<AuthRsp>(() => client.Tap("login_view", "sign_in"));
        client.WaitForPanel("create_view");

        var session = UserDataManager.Instance.Session;
        response.SetResult();
        stage.Wait(1);
        Assert.Equal(session, UserDataManager.Instance.Session);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1.5)]
    public void Second_tap_on_register_still_signs_the_new_account_in(double delay)
    {
        using var stage = Delay("User.register");
        var client = stage.Start();
        client.FillLogin("Mira");
        stage.Wait(0.5);
        client.Tap("login_view", "register");
        stage.Wait(delay);
        client.Tap("login_view", "register");
        // Releases both taps' responses together, since they wait for the same task.
        response.SetResult();
        client.WaitForPanel("create_view");
    }

    [Fact]
    public void Second_tap_on_sign_in_works_although_the_first_response_is_lost()
    {
        var logins = 0;
        // The counter rises only for User.login, because && stops at another method. The first
        // login therefore hangs, and the second passes.
        using var stage = new WorldStage
        {
            WebDelay = method => method == "User.login" && ++logins == 1 ? response.Task : Task.CompletedTask,
        };
        var client = stage.Start();
        client.SignIn("Mira");
        client.Run(StaticModuleFunc.ReEnterLoginScene);
        client.WaitForPanel("login_view");
        client.FillLogin("Mira");
        stage.Wait(0.5);
        client.Tap("login_view", "sign_in");
        stage.Wait(2);
        client.Tap("login_view", "sign_in");
        client.WaitForPanel("create_view");
    }

    [Fact]
    public void Login_opens_although_a_script_module_fails_to_start()
    {
        using var stage = new WorldStage();
        var client = stage.Start();
        client.SignIn("Mira");
        // Modules are cached by require, so the function is missing from the table that the next
        // login scene starts.
        LuaManager.Instance.DoString("require('pages/gift').register_handlers = nil");
        client.Run(StaticModuleFunc.ReEnterLoginScene);
        client.WaitForPanel("login_view");
        Assert.StartsWith("The module pages/gift failed to start.", Assert.Single(client.Errors), StringComparison.Ordinal);
    }

    [Fact]
    public void Lost_sign_in_does_not_resume_the_session_of_the_previous_account()
    {
        using var stage = new WorldStage();
        var client = stage.Start();
        client.SignIn("Mira");
        client.Run(StaticModuleFunc.ReEnterLoginScene);
        client.WaitForPanel("login_view");
        client.FillLogin("Bo");
        // The delay keeps the sign-in unanswered when IsConnect turns true, so the cut below
        // swallows it. Mira's earlier session must not be resumed in its place.
        client.Network.Delay = TimeSpan.FromSeconds(0.4);
        client.Tap("login_view", "register");
        client.StepUntil(static () => NetworkManager.Instance.IsConnect);
        client.Network.Cut(serverNotices: false);

        client.WaitForPanel("msg_tip");
        Assert.Equal("Your session has expired. Please sign in again.", MsgBoxManager.Instance.Request?.content);
        Assert.True(Panels.IsOpen("login_view"));
    }

    /// <summary>
    /// Holds back the named method until response is completed. After that, its further calls pass
    /// at once too.
    /// </summary>
    WorldStage Delay(string method) => new() { WebDelay = called => called == method ? response.Task : Task.CompletedTask };
}
