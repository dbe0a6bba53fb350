/*
 * Publishes C# source that replaces methods, lets a game download and load it, and checks through
 * Describe that behaviour changes and reverts. Patched is in the test's own process, so a patch
 * loaded by a GameRun changes what the test sees. One world and one disk serve three runs whose
 * order matters: a good patch, one with an unmarked target, and none.
 */
using System.Runtime.CompilerServices;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Update.Tests;

/// <summary>The class whose methods the test patch replaces.</summary>
public sealed class Patched(int start)
{
    /// <summary>
    /// Fixes can't reach the constructor parameter, so its Count reads this property through self.
    /// </summary>
    public int Start => start;

    [MethodImpl(CodePatch.Replaceable)]
    public static string Greet(string name, int times) => $"{name} {times}";

    [MethodImpl(CodePatch.Replaceable)]
    public int Count(int step) => start + step;

    [MethodImpl(CodePatch.Replaceable)]
    public static int Run(int value) => value + 1;

    /// <summary>
    /// Has no Replaceable mark, so the second patch, which targets it, must be refused.
    /// </summary>
    public static int Unmarked() => 1;
}

public sealed class PatchTests
{
    const string Sources = "Content/patch/Assembly-Code.patch/Fixes.cs";

    /// <summary>
    /// A replacement is static. For an instance method such as Count, the instance comes first, as
    /// self.
    /// </summary>
    const string Fixes = """
        using Vorn.Core;
        using Vorn.Update.Tests;

        static class Fixes
        {
            [Replaces(typeof(Patched), "Greet")]
            static string Greet(string name, int times) => $"{times} x {name}";

            [Replaces(typeof(Patched), "Count")]
            static int Count(Patched self, int step) => self.Start * step;

            [Replaces(typeof(Patched), "Run")]
            static int Run(int value) => value + 2;
        }
        """;

    // Called often enough for tiered compilation to recompile it with inlining.
    static int RunHot(int times)
    {
        var sum = 0;
        for (var i = 0; i < times; i++) sum = Patched.Run(sum);
        return sum;
    }

    /// <summary>
    /// Unpatched, this gives "a 3", 5 + 4 = 9 and ten steps of 1 = 10. With Fixes it gives "3 x a",
    /// 5 * 4 = 20 and ten steps of 2 = 20.
    /// </summary>
    static string Describe() => $"{Patched.Greet("a", 3)}, {new Patched(5).Count(4)}, {RunHot(10)}";

    [Fact]
    public async Task Patch_replaces_methods_until_the_game_starts_without_it()
    {
        const string original = "a 3, 9, 10";
        await using var world = await PublishedWorld.Start();
        for (var i = 0; i < 200; i++)
        {
            RunHot(10_000);
            if (i % 50 == 0) Thread.Sleep(100);
        }
        world.Write(Sources, Fixes);
        world.Publish();
        var disk = new FaultyDisk();
        using (var game = new GameRun(world, disk, Web.CreateNetworkHandler))
        {
            game.AssertUpdates();
            Assert.Equal(original, Describe());
            game.LoadPatch();
            Assert.Equal("3 x a, 20, 20", Describe());
            Assert.Empty(game.Errors);

            // A patch from a different publisher.
            var file = disk.List("res").Single(name => name.EndsWith(".bytes"));
            // One extra byte breaks the match with the signed list. The refusal must also undo the
            // patch that is already active.
            byte[] foreign = [.. disk.Read(file)!, 0];
            CodePatchLoadHelp.Instance.LoadAssemblyCodeFinish(PathManager.GetPatchPath(), foreign);
            Assert.Equal(original, Describe());
            Assert.EndsWith("is skipped: it doesn't match the publisher's signed list.", Assert.Single(game.Errors));
        }

        // Greet and Count remain valid here, so getting the original text shows that one bad
        // target rejects the whole patch.
        world.Write(Sources, Fixes.Replace("\"Run\"", "\"Unmarked\"").Replace("Run(int value) => value + 2", "Unmarked() => 2"));
        world.Publish();
        using (var game = new GameRun(world, disk, Web.CreateNetworkHandler))
        {
            game.AssertUpdates();
            game.LoadPatch();
            Assert.Equal(original, Describe());
            Assert.Equal(["The patch can't be applied: Patched.Unmarked isn't marked as replaceable"], game.Errors);
        }

        world.Delete(Sources);
        world.Publish();
        using (var game = new GameRun(world, disk, Web.CreateNetworkHandler))
        {
            game.AssertUpdates();
            game.LoadPatch();
            Assert.Equal(original, Describe());
            Assert.Empty(game.Errors);
        }
    }
}
