/*
 * Checks how ConstTable turns rows of id and text into typed settings, some of which end up in
 * Config. Each test fills a table through the Load helper, which stores it on the stage and runs
 * LoadData, and then reads the static members. The cases cover an empty table, one valid text per
 * format, and texts that cannot be parsed.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class ConstTableTests : IDisposable
{
    readonly TableStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Missing_constants_have_defaults()
    {
        // Must be read before Load: these are the values without any table, and loading even an
        // empty one replaces them with the defaults below.
        Assert.Equal((-1, 0, -1), (ConstTable.EnterBattleTime, ConstTable.SelectMonsterMoreLevel, ConstTable.QuickPickDelayTime));
        Load();
        Assert.Equal(
            (float.MaxValue, int.MaxValue, 1, 10, -1),
            (ConstTable.EnterBattleTime, ConstTable.SelectMonsterMoreLevel, ConstTable.QuickPickDelayTime,
                ConstTable.PlayerNameUpdatePosDelayFrame, ConstTable.ProtectID));
        // Without its row, GetRideCamValue returns its argument unchanged.
        Assert.Equal((200, 60, 0, false, 50f), (ConstTable.GetThinkingID(), ConstTable.BigMapSize(), ConstTable.GetBossDis(),
            ConstTable.IsShowGuildSystemName, ConstTable.GetRideCamValue(50)));
        Assert.Equal((new Vector3(271.1f, 274.2f, 232.1f), 0), (ConstTable.Get3v3Potision(), ConstTable.InitWeddingHonor(0)));
        Assert.Equal((null, null), (ConstTable.GetContentByID(7012), ConstTable.GroundEffectFx()));
        Assert.Empty(stage.Game.Errors);
    }

    [Fact]
    public void Each_constant_is_parsed_in_its_own_format()
    {
        Load(
            (7012, "5.5"), (83702, "90"), (83706, "1"), (90020, "30"), (90021, "1000"), (90025, "0.5"), (50956, "12"),
            (88702, "1"),
            (70102, "20"), (42310, "[10,20,30]"), (94908, "[1,2,3],[4,5,6.5]"), (92022, "5,8"), (92024, "1,2,3,4,5"));
        // No row holds 54: it follows from the high frame rate, as 0.6 × 90.
        Assert.Equal((5.5f, 90, 54, 1), (ConstTable.EnterBattleTime, ConstTable.DefaultHighFrameRate,
            ConstTable.DefaultHighFrameRateLowFPS, ConstTable.DefaultFrameRateMode));
        Assert.Equal((30, 1000, 0.5f), (Config.LoadingTimeoutTime, Config.maxGCTime, Config.minGCMemory));
        Assert.Equal((12, true, 60f, 50f), (ConstTable.GetBossDis(), ConstTable.IsShowGuildSystemName,
            ConstTable.GetRideCamValue(50), ConstTable.GetMorphCamValue(50)));
        // The argument is an index into [10,20,30]: 2 gives 30, while 3 and -1 are out of range
        // and give 0.
        Assert.Equal([30, 0, 0], new[] { 2, 3, -1 }.Select(ConstTable.InitWeddingHonor));
        // One row holds both vectors, position first and rotation second.
        Assert.Equal((new Vector3(1, 2, 3), new Vector3(4, 5, 6.5f)), (ConstTable.Get3v3Potision(), ConstTable.Get3v3Rotision()));
        // Rows 92022 and 92024 fill the second and fourth entries; entries without a row stay
        // null. Lists are brought to four numbers: two are padded with zeros, and the fifth is
        // cut.
        Assert.Equal([null, [5, 8, 0, 0], null, [1, 2, 3, 4]], ConstTable.ActorShowCount);
    }

    [Fact]
    public void Invalid_values_are_ignored()
    {
        // Text that cannot be parsed leaves the default without an error, and "1e3" is not
        // accepted as a number. For a repeated id the first row wins, and that alone is reported.
        Load((7017, "many"), (83702, ""), (92902, "all"), (90021, "1e3"), (42310, "[x]"), (25001, "1"), (25001, "2"));
        Assert.Equal((int.MaxValue, 60, 600_000, 0, 1), (ConstTable.SelectMonsterMoreLevel, ConstTable.DefaultHighFrameRate,
            Config.maxGCTime, ConstTable.InitWeddingHonor(0), ConstTable.ProtectID));
        Assert.Contains("25001", Assert.Single(stage.Game.Errors));
    }

    void Load(params (uint Id, string Content)[] rows)
    {
        // Rows go in unchecked and in the given order, so a test can pass duplicates; no rows
        // gives an empty table.
        var table = new ConstECont_Assemble();
        foreach (var (id, content) in rows) table.constEContList.Add(new ConstECont { id = id, content = content });
        stage.Put(table);
        stage.Load(ConstTable.LoadData);
    }
}
