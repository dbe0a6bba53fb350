/*
 * Tests publishing end to end: sources go in, and the published files, versions and error output
 * are checked. Content and patch tests call PublishRun inside the test process, while those of a
 * full disk or a killed run start the packer's program, because there the process itself must
 * fail. Each reads the output back through workspace.Files(), whose keys are paths relative to the
 * output folder. Several publish more than once, because what one run leaves behind affects the
 * next.
 */
using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using Vorn.Engine;

namespace Vorn.Packing.Tests;

public sealed class PublishTests : IDisposable
{
    /// <summary>
    /// Content/lua/main.lua is published under this path, so the tests look for the script here and
    /// not under its own name.
    /// </summary>
    const string Script = "lua/0997bd443470004ed1dcc28cd2ecabf9.txt";

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so no case sees another's
    /// sources or output.
    /// </summary>
    readonly PackWorkspace workspace = new();

    public void Dispose() => workspace.Dispose();

    string Publish()
    {
        var result = PublishRun.Run(workspace.Sources, workspace.Output, TimeProvider.System);
        Assert.Empty(result.Problems);
        return result.Version;
    }

    [Fact]
    public void Any_change_adds_a_version_but_only_built_in_changes_rebuild_the_package()
    {
        workspace.Write("Content/lua/main.lua", "return 1");
        workspace.Write("Content/story/end.txt", "fin");
        workspace.Write("BuiltIn/Loading/hot_tip.txt", "tips");
        var versions = new List<string> { Publish() };
        Assert.Equal(versions[0], Publish());
        var package = workspace.Files().Where(file => file.Key.StartsWith("package/")).ToDictionary();
        Assert.Contains("package/assets/Resources/Loading/hot_tip.txt", package.Keys);
        Assert.Contains($"package/assets/Resources/{Script}", package.Keys);

        Action[] changes =
        [
            () => workspace.Write("Content/lua/main.lua", "return 2"),
            () => workspace.Write("Content/optional.paths", "story/"),
            () => workspace.Delete("Content/story/end.txt"),
        ];
        foreach (var change in changes)
        {
            change();
            versions.Add(Publish());
        }
        // Sorting the distinct versions must change nothing, which proves both that no version
        // repeats and that later ones sort after earlier ones as plain strings.
        Assert.Equal(versions.Distinct().Order(StringComparer.Ordinal), versions);
        Assert.Equal(package, workspace.Files().Where(file => file.Key.StartsWith("package/")).ToDictionary());

        workspace.Write("BuiltIn/Loading/hot_tip.txt", "more tips");
        // A built-in change alone yields no new version, but the rebuilt package's list now starts
        // with the latest one.
        Assert.Equal(versions[^1], Publish());
        var list = Encoding.UTF8.GetString(workspace.Files()["package/assets/res/info.txt"]);
        Assert.StartsWith($"{versions[^1]}\n000000000000\n", list);
        Assert.Contains($"\n{Script} ", list);
    }

    /// <summary>Checks the format that clients read, without using the packer's own code.</summary>
    [Fact]
    public void A_stored_text_is_encrypted_and_listed_with_its_hash_and_size()
    {
        // The script is 2 + 2030 = 2032 bytes, a multiple of 16, so the cipher's padding adds a
        // whole block of 16. The stored file is then exactly 2048 bytes, listed as 2 in info.txt
        // and as 2048 in signed.txt.
        var script = "--" + new string('x', 2048 - 16 - 2);
        workspace.Write("Content/lua/main.lua", script);
        var folder = $"content/android/{Publish()}/hot/res/";
        var files = workspace.Files();
        using var aes = Aes.Create();
        aes.Key = "qzmvtrplwkxnhgsy"u8.ToArray();
        var text = aes.DecryptCbc(files[folder + Script], Convert.FromHexString("e3b8c1d94a6f0257e3b8c1d94a6f0257"));
        Assert.Equal(script, Encoding.UTF8.GetString(text));
        // The hash covers the encrypted bytes as stored, not the script's text.
        var line = $"{Script} {Convert.ToHexStringLower(MD5.HashData(files[folder + Script]))} 2\n";
        Assert.Contains(line, Encoding.UTF8.GetString(files[folder + "info.txt"]));
        line = $"{Script} 2048 {FileChecksum.Of(files[folder + Script]).Hash}\n";
        Assert.Contains(line, Encoding.UTF8.GetString(files[folder + "signed.txt"]));
    }

    [Theory]
    [InlineData("packed/Content.packed")]
    [InlineData("publisher.pem")]
    [InlineData("world.zip")]
    public void A_full_disk_is_reported_in_one_line_and_leaves_nothing_behind(string file)
    {
        workspace.Write("Content/a.txt", "a");
        var part = Path.Combine(workspace.Output, file + ".part");
        Directory.CreateDirectory(Path.GetDirectoryName(part)!);
        // Writing to this device fails as on a full disk.
        File.CreateSymbolicLink(part, "/dev/full");
        var error = FailToPublish();
        Assert.StartsWith("The packer stopped: No space left on device", Assert.Single(error.TrimEnd().Split('\n')));
        Assert.DoesNotContain(workspace.Files().Keys, static name => name.Contains(".part"));
        Publish();
    }

    [Fact]
    public void A_folder_that_cannot_be_filled_leaves_nothing_behind()
    {
        // The callback writes one file before it throws, so Replace has a partly filled folder to
        // remove and must still pass the exception on.
        Assert.Throws<IOException>(() => FileTree.Replace(Path.Combine(workspace.Output, "a"), static part =>
        {
            FileTree.Write(part, "x", []);
            throw new IOException();
        }));
        Assert.Empty(workspace.Files());
    }

    /// <param name="maxFileSize">Exceeded by a packed file, the publisher's key, or the files of a version.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(100)]
    [InlineData(10_000)]
    public void What_a_killed_run_leaves_is_gone_after_the_next(int maxFileSize)
    {
        workspace.Write("Content/a.txt", "a");
        // The system kills a process that exceeds this limit.
        FailToPublish("prlimit", "--core=0", $"--fsize={maxFileSize}");
        // Replacing the source makes leftovers recognisable: a.txt can only come from the killed
        // run.
        workspace.Delete("Content/a.txt");
        workspace.Write("Content/b.txt", "b");
        var version = Publish();
        var files = workspace.Files().Keys;
        Assert.DoesNotContain(files, static name => name.Contains(".part") || name.EndsWith("a.txt"));
        Assert.Contains($"content/android/{version}/hot/res/b.txt", files);
    }

    /// <summary>Runs the packer's program, and returns its error output.</summary>
    string FailToPublish(params string[] wrapper)
    {
        string[] command =
            [.. wrapper, Path.Combine(AppContext.BaseDirectory, "packer"), "publish", workspace.Sources, workspace.Output];
        var start = new ProcessStartInfo(command[0], command[1..])
        {
            RedirectStandardError = true,
            // The runtime's default needs a large file of its own.
            Environment = { ["DOTNET_EnableWriteXorExecute"] = "0" },
        };
        using var process = Process.Start(start)!;
        // Reading to the end comes before the wait, because a process whose error pipe is full
        // would block and never exit. ExitCode can be read only after the exit.
        var error = process.StandardError.ReadToEnd();
        process.WaitForExit();
        Assert.NotEqual(0, process.ExitCode);
        return error;
    }

    [Fact]
    public void Patch_compile_error_aborts_publishing_and_reports_its_location()
    {
        workspace.Write("Content/patch/Assembly-Code.patch/Fixes.cs", "static class Fixes\n{\n    int x = y;\n}");
        // The patch's third line has two errors, an unknown name and an instance field in a static
        // class, so only the first problem is compared. Its path is relative to the Content
        // folder.
        var problem = PublishRun.Run(workspace.Sources, workspace.Output, TimeProvider.System).Problems[0];
        Assert.Equal(("patch/Assembly-Code.patch/Fixes.cs", 3), (problem.Path, problem.Line));
        Assert.Empty(workspace.Files());
    }
}
