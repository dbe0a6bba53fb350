using CusProtobuf;
using Vorn.Core;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>Tables that were downloaded.</summary>
public sealed class TableDownloadTests : IDisposable
{
    const string Name = "exlfile/snareecont";

    readonly Content content = new();

    public void Dispose() => content.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_damaged_one_is_fetched_anew_for_whoever_asks_again(bool encrypted)
    {
        // The one can be decrypted but not decoded, the other not even decrypted.
        AES.NeedAES = encrypted;
        content.Downloads.Put($"res/{Name}.bytes", [0xFF, 0xFF]);
        LoadResPolicy.SetPolicy(0);
        LoadResPolicy.InitAllPairs();
        LoadResPolicy.ReadPairFileData(EPairType.Persistent, $"1\ncode\n{Name}.bytes 0 1");
        var table = MessageCodec.Encode(new SnareECont_Assemble { snareEContList = { new SnareECont { id = 7 } } });
        content.Web.Answer($"{Content.Server}{Name}.bytes", encrypted ? AES.Encrypt(table, "") : table);

        var loaded = false;
        Ask();
        Assert.False(loaded);
        Assert.Empty(content.Web.Asked);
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
