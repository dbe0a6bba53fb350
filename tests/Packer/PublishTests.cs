using System.Security.Cryptography;
using System.Text;
using Vorn.Engine;

namespace Vorn.Packing.Tests;

public sealed class PublishTests : IDisposable
{
    const string Script = "lua/0997bd443470004ed1dcc28cd2ecabf9.txt";

    readonly Workshop shop = new();

    public void Dispose() => shop.Dispose();

    string Publish()
    {
        var result = PublishRun.Run(shop.Sources, shop.Output, TimeProvider.System);
        Assert.Empty(result.Problems);
        return result.Version;
    }

    [Fact]
    public void Any_change_gives_a_version_and_only_what_is_built_in_a_package()
    {
        shop.Write("Content/lua/main.lua", "return 1");
        shop.Write("Content/story/end.txt", "fin");
        shop.Write("BuiltIn/Loading/hot_tip.txt", "tips");
        var versions = new List<string> { Publish() };
        Assert.Equal(versions[0], Publish());
        var package = shop.Files().Where(file => file.Key.StartsWith("package/")).ToDictionary();
        Assert.Contains("package/assets/Resources/Loading/hot_tip.txt", package.Keys);
        Assert.Contains($"package/assets/Resources/{Script}", package.Keys);

        Action[] changes =
        [
            () => shop.Write("Content/lua/main.lua", "return 2"),
            () => shop.Write("Content/optional.paths", "story/"),
            () => shop.Delete("Content/story/end.txt"),
        ];
        foreach (var change in changes)
        {
            change();
            versions.Add(Publish());
        }
        Assert.Equal(versions.Distinct().Order(StringComparer.Ordinal), versions);
        Assert.Equal(package, shop.Files().Where(file => file.Key.StartsWith("package/")).ToDictionary());

        shop.Write("BuiltIn/Loading/hot_tip.txt", "more tips");
        Assert.Equal(versions[^1], Publish());
        var list = Encoding.UTF8.GetString(shop.Files()["package/assets/res/info.txt"]);
        Assert.StartsWith($"{versions[^1]}\n000000000000\n", list);
        Assert.Contains($"\n{Script} ", list);
    }

    /// <summary>As any client reads it: worked out here by other means than the packer's.</summary>
    [Fact]
    public void A_stored_text_is_encrypted_and_listed_with_its_hash_and_size()
    {
        shop.Write("Content/lua/main.lua", new string('x', 2048 - 16));
        var folder = $"content/android/{Publish()}/hot/res/";
        var files = shop.Files();
        using var aes = Aes.Create();
        aes.Key = "qzmvtrplwkxnhgsy"u8.ToArray();
        var text = aes.DecryptCbc(files[folder + Script], Convert.FromHexString("e3b8c1d94a6f0257e3b8c1d94a6f0257"));
        Assert.Equal(new string('x', 2032), Encoding.UTF8.GetString(text));
        var line = $"{Script} {Convert.ToHexStringLower(MD5.HashData(files[folder + Script]))} 2\n";
        Assert.Contains(line, Encoding.UTF8.GetString(files[folder + "info.txt"]));
        line = $"{Script} 2048 {FileProof.Of(files[folder + Script]).Hash}\n";
        Assert.Contains(line, Encoding.UTF8.GetString(files[folder + "signed.txt"]));
    }

    [Fact]
    public void A_patch_that_does_not_compile_stops_everything_and_says_where()
    {
        shop.Write("Content/patch/Assembly-Code.patch/Fixes.cs", "static class Fixes\n{\n    int x = y;\n}");
        var problem = PublishRun.Run(shop.Sources, shop.Output, TimeProvider.System).Problems[0];
        Assert.Equal(("patch/Assembly-Code.patch/Fixes.cs", 3), (problem.Path, problem.Line));
        Assert.Empty(shop.Files());
    }
}
