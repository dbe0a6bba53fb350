/*
 * Checks that a table file that cannot be read is replaced by a download. The tests put a corrupt
 * file among the downloads or in the installed package and a good one on the fake server, then
 * register the file lists with LoadResPolicy. The first Load meets the corrupt file and the second
 * fetches the replacement.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

public sealed class TableDownloadTests : IDisposable
{
    const string Name = "exlfile/snareecont";
    const string List = $"1\ncode\n{Name}.bytes 0 1";

    readonly ContentStage content = new();

    static byte[] Table => MessageCodec.Encode(new SnareECont_Assemble { snareEContList = { new SnareECont { id = 7 } } });

    public void Dispose() => content.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Corrupt_table_is_downloaded_again_on_the_next_request(bool encrypted)
    {
        // The plain file fails to decode; the encrypted file already fails to decrypt.
        AES.NeedAES = encrypted;
        content.Downloads.Put($"res/{Name}.bytes", [0xFF, 0xFF]);
        LoadResPolicy.SetPolicy(0);
        LoadResPolicy.InitAllPairs();
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, List);
        content.Web.Respond($"{ContentStage.Server}{Name}.bytes", encrypted ? AES.Encrypt(Table, "") : Table);

        Assert.False(Load());
        // The failed attempt itself starts no download; only the next request does.
        Assert.Empty(content.Web.Requests);
        Assert.True(Load());
        Assert.Equal(7u, SnareTable.GetSnareByID(7)?.id);
    }

    [Fact]
    public void Replacement_for_a_corrupt_installed_table_is_used_at_the_next_start()
    {
        content.Package.Put($"assets/res/{Name}.bytes", [0xFF, 0xFF]);
        content.Web.Respond($"{ContentStage.Server}{Name}.bytes", Table);
        Start();
        Assert.False(Load());
        Assert.True(Load());

        Start();
        Assert.True(Load());
        // The load after the second start adds no request, so it used the copy that the first run
        // had downloaded and not the corrupt installed file.
        Assert.Single(content.Web.Requests);

        static void Start()
        {
            ExlDataManger.Instance.Init();
            LoadResPolicy.SetPolicy(5);
            LoadResPolicy.InitAllPairs();
            LoadResPolicy.ReadPairFileData(EPairType.InPackage, List);
            // The persistent list comes from what an earlier run saved; before the first download
            // there may be none, which counts as empty.
            LoadResPolicy.ReadPairFileData(EPairType.Persistent, new InfoContainer(EInfoContainerType.Base).Content ?? "");
        }
    }

    /// <summary>
    /// A failed load never calls back, so the loop is bounded and the result is false if nothing
    /// arrived within ten rounds. The callback's own argument is ignored.
    /// </summary>
    bool Load()
    {
        var loaded = false;
        SnareTable.LoadData(_ => loaded = true);
        for (var i = 0; i < 10; i++)
        {
            ExlDataManger.Instance.Update();
            content.Stage.Step();
        }
        return loaded;
    }
}
