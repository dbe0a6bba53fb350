/*
 * Sends web requests to a real server that each test starts for itself, and compares the answers.
 * The first test takes one account through registration, wrong logins, the lockout and its end, so
 * its steps depend on each other's order. The second checks single requests that a client makes at
 * startup.
 */
namespace Vorn.Server.Tests;

public sealed class BackEndTests
{
    [Fact]
    public async Task Names_and_passwords_are_checked()
    {
        await using var server = await TestServer.Start();
        await server.Web.GetToken("User.register", "Mira");

        // "MIRA" is taken although "Mira" was registered, so names are compared without regard to
        // case, while the password "Sesame" is wrong. An unknown account gets the same answer as a
        // wrong password, which does not reveal whether it exists.
        foreach (var (method, account, password, response) in new[]
        {
            ("User.register", "MIRA", "sesame", "name_taken"),
            ("User.register", "Mira Ray", "sesame", "wrong_name"),
            ("User.register", "Tom", "short", "wrong_password_length"),
            ("User.login", "Tom", "sesame", "wrong_password"),
            ("User.login", "Mira", "Sesame", "wrong_password"),
            ("User.login", new string('a', 50_000), "sesame", "wrong_password"),
            ("User.login", "Mi\0ra", "sesame", "wrong_form"),
        })
            Assert.Equal(response, await server.Web.GetToken(method, account, password));

        // After four more failed attempts, even the correct password is locked out for a minute, but only for this sender.
        for (var guess = 0; guess < 4; guess++) await server.Web.GetToken("User.login", "Mira", "guess");
        // Mira has had five wrong passwords from this sender by now: "Sesame" above and the four
        // guesses.
        Assert.Equal("too_many_guesses", await server.Web.GetToken("User.login", "Mira"));
        using var owner = new WebClient(server.WebPort, server.Folder, "127.0.0.2");
        Assert.Equal(32, (await owner.GetToken("User.login", "Mira")).Length);
        // Moves the server's clock, so the lockout ends without a real wait.
        server.Clock.Ahead = TimeSpan.FromMinutes(1);
        Assert.Equal(32, (await server.Web.GetToken("User.login", "Mira")).Length);
        // Ignoring case makes this cover the wrong guess "Sesame" as well as the real password.
        Assert.DoesNotContain(server.Log, line => line.Contains("sesame", StringComparison.OrdinalIgnoreCase));
    }

    [Theory]
    [InlineData("""{"state":"success"}""", "UserLog.reportStep", "type", "5", "uuid", "a b+c", "stayTime", "0.25")]
    [InlineData(
        """{"state":"success","data":1}""", "Server.getBringPackage", "screening_id", "3", "partner_id", "", "version", "1.0")]
    [InlineData("""{"state":"failed","info":"up_to_date"}""", "Source.getStrongSource", "version", "57.0.0", "partner_id", "101")]
    [InlineData("""{"state":"failed","info":"unknown_method"}""", "Source.getNothing")]
    [InlineData("""{"state":"failed","info":"wrong_sign"}""", "UserLog.reportStep", "type", "5", "sign", "0123456789abcdef")]
    public async Task Startup_requests_get_the_expected_responses(string response, string method, params string[] fields)
    {
        // The fields are names and values in turn. The answer is compared as raw JSON text, so the
        // order and spacing of its properties count too.
        await using var server = await TestServer.Start();

        Assert.Equal(response, (await server.Web.Post(method, fields)).GetRawText());
    }
}
