/*
 * Checks that tampered update responses can't put foreign content on a client's disk. The fixture
 * publishes three versions and installs the second, so that each test has an update to the third
 * ahead of it. Every entry of the attack table names a URL suffix and a change to the response
 * body; the theory runs the updater through a handler that applies it, checks the installed
 * version, then updates again over an untouched network. A separate test covers a script that is
 * altered on disk after the update.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Vorn.Core;
using Vorn.Engine;
using static Vorn.Update.Tests.TamperingHandler;

namespace Vorn.Update.Tests;

/// <summary>Three published versions, and a client disk with the second one installed.</summary>
public sealed class AttackedWorld : IAsyncLifetime
{
    internal PublishedWorld World { get; private set; } = null!;

    /// <summary>
    /// Shared by the tests of the class, which expect the second version on it. Tests work on the
    /// result of AfterCrash, so that one case's update doesn't become the next one's starting
    /// point.
    /// </summary>
    internal FaultyDisk Disk { get; } = new();

    /// <summary>
    /// In order of publication: 0 serves as outdated content, 1 is installed on the disk, and 2 is
    /// what an update should lead to.
    /// </summary>
    internal string[] Versions { get; } = new string[3];

    public async ValueTask InitializeAsync()
    {
        World = await PublishedWorld.Start();
        Versions[0] = World.Publish();
        World.Write("Content/lua/main.lua", "return 2");
        World.Write("Content/notes/a.txt", "second");
        Versions[1] = World.Publish();
        // Must run between the second and third publication, because the updater goes to the
        // newest version.
        using (var game = new GameRun(World, Disk, () => new CachingHandler())) game.AssertUpdates();
        World.Write("Content/lua/main.lua", "return 3");
        // The "another script" attack calls Single on the names under lua/ui/, so the third
        // version must have exactly one required file there.
        World.Write("Content/lua/ui/view.lua", "return 'see'");
        World.Write("Content/notes/a.txt", "third");
        World.Write("Content/late/song.txt", "la");
        Versions[2] = World.Publish();
    }

    public ValueTask DisposeAsync() => World.DisposeAsync();
}

public sealed class AttackTests(AttackedWorld attacked) : IClassFixture<AttackedWorld>
{
    /// <summary>
    /// The script's published name stays the same when its content changes, so the same name finds
    /// it in each of the three versions.
    /// </summary>
    const string BackEnd = "/", Main = "lua/0997bd443470004ed1dcc28cd2ecabf9.txt";

    /// <summary>
    /// By default an attack must make the update fail and leave the second version installed; with
    /// IsIgnored the update must reach the third. Keys must be unique, because a repeated one
    /// silently replaces the earlier attack.
    /// </summary>
    static readonly Dictionary<string, Attack> Attacks = new()
    {
        // Attacks on the back end's response.
        ["content from a file"] = EditResponse(response => response["url"] = "file:///disk/res"),
        ["content from the package"] = EditResponse(response => response["url"] = "jar:file:///package!/assets"),
        ["content by another protocol"] = EditResponse(response => response["url"] = "ftp://127.0.0.1/android"),
        ["content from nowhere"] = EditResponse(response => response["url"] = ""),
        ["content over plain HTTP"] = EditResponse(response => response["url"] = "http://example.org/android"),
        ["a list over plain HTTP"] = EditResponse(response => response["opurl"] = "http://example.org/optional/opinfo.txt"),
        ["a list that is a script"] = EditResponse(response => response["opurl"] = "javascript:alert('optional/opinfo')"),
        ["a version that is a path"] = Data((data, _) => data.Replace(data.Split('\r')[0], "../../..")),
        ["an older version"] = Data((_, versions) => $"{versions[0]}\r\n000000000000\r\n-\r\n"),
        ["another code line"] = Data((data, _) => data.Replace("000000000000", "000000000099")),
        ["a file that is not signed"] = Add("notes/evil.txt"),
        ["no change lines"] = Data((data, _) => string.Join('\n', data.Split('\n')[..2])) with { IsIgnored = true },

        // Attacks on the file names in that response.
        ["a name above the folder"] = Add("../../evil.txt"),
        ["a name from the root"] = Add("/../evil.txt"),
        ["a name on a drive"] = Add("C:\\evil.txt"),
        ["the name of a device"] = Add("notes/NUL"),
        ["the name of the player's own list"] = Add("hotInfo.txt"),
        ["a deletion above the folder"] = Delete("../serial.txt"),
        ["a deletion of the signed list"] = Delete("signed.txt"),
        ["a deletion of what is needed"] = Delete(Main),

        // Attacks on the signed list.
        ["a wrong signature"] = new("signed.txt", (body, _) => Flip(body, 9)),
        ["a signed list that was changed"] = new("signed.txt", (body, _) => Flip(body, body.Length - 9)),
        ["half a signed list"] = new("signed.txt", (body, _) => body[..(body.Length / 2)]),
        ["no signed list"] = new("signed.txt", (_, _) => []),
        ["the previous signed list"] =
            new("signed.txt", (_, world) => world.World.ReadStored(world.Versions[1], "signed.txt")!),
        ["a list signed with another key"] = new("signed.txt", (body, world) => SignAgain(body, world.Versions[2])),
        ["an endless signed list"] = new("signed.txt", null),

        // Attacks on the downloaded files.
        ["a flipped bit"] = new(Main, (body, _) => Flip(body, 3)),
        ["half a file"] = new(Main, (body, _) => body[..^1]),
        ["more than a file"] = new(Main, (body, _) => [.. body, 0]),
        ["an endless file"] = new(Main, null),
        ["the previous file"] = new(Main, (_, world) => world.World.ReadStored(world.Versions[1], Main)!),
        ["another script"] = new(Main, (_, world) => world.World.ReadStored(
            world.Versions[2], world.World.RequiredFiles(world.Versions[2]).Single(name => name.StartsWith("lua/ui/")))!),
        ["a changed list of optional files"] = new("opinfo.txt", (body, _) => Flip(body, body.Length - 9)),
        ["a changed list of all files"] = new("/info.txt", (body, _) => Flip(body, body.Length - 9)),
    };

    /// <summary>
    /// Has to stay below Attacks, since static fields are initialized in textual order and the keys
    /// are read here. The theory gets only names and looks the attack up itself.
    /// </summary>
    public static readonly TheoryData<string> Names = new(Attacks.Keys);

    /// <param name="UrlSuffix">The suffix of the URL whose response is tampered with.</param>
    /// <param name="Change">Rewrites the response body; null makes the body endless.</param>
    sealed record Attack(string UrlSuffix, Func<byte[], AttackedWorld, byte[]>? Change)
    {
        /// <summary>The updater ignores the tampering and completes.</summary>
        public bool IsIgnored { get; init; }
    }

    static Attack EditResponse(Action<JsonNode> change) => new(BackEnd, (body, _) => EditJson(body, change));

    /// <summary>
    /// Edits the text inside the response's "data" field: the version, the code line, the files to
    /// fetch, a line with "-", then the files to delete, all ending in \r\n.
    /// </summary>
    static Attack Data(Func<string, string[], string> change) => new(BackEnd, (body, world) =>
        EditJson(body, response => response["data"] = change((string)response["data"]!, world.Versions)));

    /// <summary>
    /// Inserts the name just before the "-" line, so "-\r\n" becomes "notes/evil.txt 1 1\r\n-\r\n".
    /// </summary>
    static Attack Add(string name) =>
        Data((data, _) => data.Replace("-\r\n", $"{name} 1 1\r\n-\r\n")) with { IsIgnored = true };

    /// <summary>
    /// Appends the name after the "-" line, where it counts as a deletion.
    /// </summary>
    static Attack Delete(string name) => Data((data, _) => $"{data}{name} 1 1\r\n") with { IsIgnored = true };

    /// <summary>
    /// Toggles the lowest bit of one byte, so the length stays right and only a check of the
    /// content can notice. Works on a copy, leaving the caller's array as it was.
    /// </summary>
    static byte[] Flip(byte[] body, int index)
    {
        var changed = body.ToArray();
        changed[index] ^= 1;
        return changed;
    }

    static byte[] SignAgain(byte[] list, string version)
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        // Drops the first line, and the next statement drops another, which leaves lines of name,
        // length and hash.
        var text = Encoding.UTF8.GetString(list).Split('\n')[1..];
        var files = text[1..].Where(line => line != "").Select(line => line.Split(' '))
            .ToDictionary(line => line[0], line => new FileChecksum(long.Parse(line[1]), line[2]));
        // The file entries are carried over unchanged, so they still match the real downloads and
        // the foreign key is what must be refused.
        return SignedList.Write(key, long.MaxValue, version, "000000000000", files);
    }

    [Theory]
    [MemberData(nameof(Names))]
    public void Content_not_signed_by_the_publisher_is_never_installed(string name)
    {
        var attack = Attacks[name];
        var disk = attacked.Disk.AfterCrash(Loss.Nothing);
        var hits = 0;
        var attacker = new TamperingHandler((address, body) =>
        {
            // The slash in "/info.txt" matters here: without it, the suffix would match opinfo.txt
            // too.
            if (!address.EndsWith(attack.UrlSuffix)) return null;
            hits++;
            if (attack.Change == null) return new StreamContent(new EndlessStream());
            return new ByteArrayContent(attack.Change(body, attacked));
        });
        using (var game = new GameRun(attacked.World, disk, () => attacker))
        {
            Assert.Equal(attack.IsIgnored, game.Update());
            Assert.Equal(attacked.Versions[attack.IsIgnored ? 2 : 1], game.VerifyInstalledVersion(attacked.World));
        }
        // Without this, an ignored attack whose suffix matches no request would pass untested.
        Assert.True(hits > 0);
        // Catches files written outside the two content folders, as well as leftovers beside them.
        Assert.All(disk.List(""), file => Assert.Matches("^(accepted-signed.txt|res/.*|resHot/.*)$", file));

        // Without the attacker, the client then gets the new version.
        using var next = new GameRun(attacked.World, disk, Web.CreateNetworkHandler);
        // Runs on the same disk, so whatever the failed update left behind must not block the real
        // one.
        next.AssertUpdates();
        Assert.Equal(attacked.Versions[2], next.VerifyInstalledVersion(attacked.World));
    }

    /// <summary>A script modified after download must not run, nor any script when there is no key to verify it.</summary>
    [Fact]
    public void Script_is_verified_again_when_loaded()
    {
        var disk = attacked.Disk.AfterCrash(Loss.Nothing);
        using var game = new GameRun(attacked.World, disk, Web.CreateNetworkHandler);
        game.AssertUpdates();
        Assert.Equal("return 3", game.RunScript("lua/main"));
        // The package's own script was signed once, but doesn't belong to this version.
        ((IFileStore)disk).Write($"res/{Main}", attacked.World.ReadStored(attacked.Versions[0], Main)!);
        // The same script ran a moment ago in this game, so this also shows that the earlier check
        // isn't reused.
        Assert.Null(game.RunScript("lua/main"));
        // Comparing the whole list also proves that the update and the first run logged no errors.
        Assert.Equal(["Script 'lua/main' is skipped: it doesn't match the publisher's signed list."], game.Errors);
    }

    sealed class EndlessStream : MemoryStream
    {
        /// <summary>
        /// Claims to have filled the buffer and never returns 0 for a nonempty one, so the reader
        /// sees no end and has to stop by its own limit.
        /// </summary>
        public override int Read(byte[] buffer, int offset, int count) => count;

        public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellation = default) =>
            new(buffer.Length);

        /// <summary>
        /// Such a copy could not end, so it fails at once instead of hanging the test.
        /// </summary>
        public override Task CopyToAsync(Stream destination, int bufferSize, CancellationToken cancellation) =>
            throw new NotSupportedException();
    }
}
