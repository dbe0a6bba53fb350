using CusProtobuf;
using Vorn.Core;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

public sealed class TableDownloadTests : IDisposable
{
    const string Name = "exlfile/snareecont";

    readonly ContentStage content = new();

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
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, $"1\ncode\n{Name}.bytes 0 1");
        var table = MessageCodec.Encode(new SnareECont_Assemble { snareEContList = { new SnareECont { id = 7 } } });
        content.Web.Respond($"{ContentStage.Server}{Name}.bytes", encrypted ? AES.Encrypt(table, "") : table);

        var loaded = false;
        Ask();
        Assert.False(loaded);
        Assert.Empty(content.Web.Requests);
        Ask();
        Assert.True(loaded);
        Assert.Equal(7u, SnareTable.GetSnareByID(7)?.id);

        void Ask()
        {
            SnareTable.LoadData(_ => loaded = true);
            for (var i = 0; i < 10; i++)
            {
                ExlDataManger.Instance.Update();
                content.Stage.Step();
            }
        }
    }
}
