using System.Collections.Concurrent;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Http;

namespace Vorn.Server;

sealed record Account(long Id, string Name, PasswordHash Password);

/// <summary>
/// Registration and login on the web back end. Both return a short-lived, single-use token for signing in to the game.
/// </summary>
sealed class Accounts
{
    const int MinNameLength = 2, MaxNameLength = 32;

    /// <summary>
    /// The requests of one sender that are served at once; further ones are refused. Hashing a password is slow, so a backlog of
    /// them would keep everybody from logging in.
    /// </summary>
    const int MaxPending = 16;

    const string TooManyGuesses = "too_many_guesses";

    readonly Table<Account> accounts;
    readonly ExpiringMap<Account> tokens;
    readonly GuessLimit guesses;
    readonly ConcurrentDictionary<IPAddress, int> pending = [];
    readonly WorldThread world;
    readonly int rounds;
    readonly Task<PasswordHash> dummyHash;

    public Accounts(BackEnd backEnd, Database database, WorldThread world, Settings settings, TimeProvider time)
    {
        accounts = new Table<Account>(database, "accounts");
        tokens = new ExpiringMap<Account>(time, settings.TokenLifetime);
        guesses = new GuessLimit(time, TimeSpan.FromMinutes(1));
        this.world = world;
        rounds = settings.PasswordRounds;
        dummyHash = PasswordHash.Of("", rounds);
        backEnd.On("User.register", (form, sender) => Limit(sender, () => Register(form)));
        backEnd.On("User.login", (form, sender) => Limit(sender, () => Login(form, sender)));
    }

    /// <summary>Consumes a token and returns its account, or null if the token is invalid. World thread only.</summary>
    public Account? Redeem(string token)
    {
        var account = tokens.Find(token);
        tokens.Remove(token);
        return account;
    }

    async Task<ApiResponse> Limit(IPAddress sender, Func<Task<ApiResponse>> serve)
    {
        try
        {
            return pending.AddOrUpdate(sender, 1, static (_, count) => count + 1) <= MaxPending
                ? await serve()
                : ApiResponse.Failed(TooManyGuesses);
        }
        finally
        {
            pending.AddOrUpdate(sender, 0, static (_, count) => count - 1);
            pending.TryRemove(KeyValuePair.Create(sender, 0));
        }
    }

    async Task<ApiResponse> Register(IFormCollection form)
    {
        var (name, password) = Read(form);
        if (name.Length is < MinNameLength or > MaxNameLength || !name.EnumerateRunes().All(Rune.IsLetterOrDigit))
            return ApiResponse.Failed("wrong_name");
        if (password.Length is < 6 or > 128) return ApiResponse.Failed("wrong_password_length");
        var hash = await PasswordHash.Of(password, rounds);
        return await world.Run(() => Find(name) is null
            ? IssueToken(accounts.Add(id => new Account(id, name, hash)))
            : ApiResponse.Failed("name_taken"));
    }

    async Task<ApiResponse> Login(IFormCollection form, IPAddress sender)
    {
        var (name, password) = Read(form);
        if (name.Length > MaxNameLength) return ApiResponse.Failed("wrong_password");
        // Count the attempt before the password is checked; otherwise parallel attempts would bypass the limit.
        var (allowed, account) = await world.Run(() => (guesses.TryGuess(sender, Key(name)), Find(name)));
        if (!allowed) return ApiResponse.Failed(TooManyGuesses);
        // Hash for unknown names too, so that response times don't reveal which accounts exist.
        var isCorrect = await (account?.Password ?? await dummyHash).Matches(password);
        if (account is null || !isCorrect) return ApiResponse.Failed("wrong_password");
        return await world.Run(() =>
        {
            guesses.Reset(sender, Key(name));
            return IssueToken(account);
        });
    }

    ApiResponse IssueToken(Account account)
    {
        var token = RandomNumberGenerator.GetHexString(32, lowercase: true);
        tokens.Put(token, account);
        return ApiResponse.Success(new { token });
    }

    Account? Find(string name) => accounts.All.FirstOrDefault(account => Names.Same(account.Name, name));

    static string Key(string name) => name.ToUpperInvariant();

    static (string Name, string Password) Read(IFormCollection form) => (form["account"].ToString(), form["password"].ToString());
}
