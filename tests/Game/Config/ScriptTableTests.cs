using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class ScriptTableTests : IDisposable
{
    readonly GameStage stage = new();
    readonly List<(uint, int)> asked = [];

    public ScriptTableTests() => Shared.Of<ScriptTables>().Rows = (table, key) =>
    {
        asked.Add((table, key));
        return key switch
        {
            5 => [Field(record => record.SetUIntData("text", 70)), Field(record => record.SetStringData("leftup", "FF0000"))],
            0 => [.. Enumerable.Range(0, 9).Select(i => Field(record => record.SetIntData($"f{i % 3}", i)))],
            _ => [],
        };
    };

    static TableManager Tables => TableManager.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void A_row_is_asked_for_once()
    {
        Assert.Equal([70u, 70u], new[] { 5, 5 }.Select(ErrorTextTable.GetTextByID));
        Assert.Equal([0u, 0u], new[] { 6, 6 }.Select(ErrorTextTable.GetTextByID));
        Assert.Equal([(3u, 5), (3u, 6)], asked);
        // The scripts may have what a row lacked before, unless they lack the whole row.
        Assert.Equal([0u, 0u], new[] { 5, 5 }.Select(id => ErrorTextTable.GetErrorTextUIntByID(id, "other")));
        Assert.Equal(4, asked.Count);
    }

    [Fact]
    public void Without_scripts_nothing_is_known_and_nothing_remembered()
    {
        var scripts = Shared.Of<ScriptTables>();
        var rows = scripts.Rows;
        scripts.Rows = static (_, _) => null;
        Assert.Equal(["#", "#", "#", "#"], FontInfoTable.GetFontConfigGradient(5));
        scripts.Rows = rows;
        Assert.Equal(["#FF0000", "#", "#", "#"], FontInfoTable.GetFontConfigGradient(5));
    }

    [Fact]
    public void Fields_of_a_whole_table_are_dealt_out_to_its_rows()
    {
        Tables.SetTableFieldNum(5, 3);
        Tables.SetTableFieldNum(5, 4);
        Assert.True(Tables.GetExlListData(5, 10));
        Assert.Equal([10, 11, 12], Tables.GetTableDic_int()![5].Keys);
        Assert.Equal((5, 0), (Tables.GetTableDataByID_int(5, 11, "f2"), Tables.GetTableDataByID_int(5, 13, "f0")));
        Assert.True(Tables.IsTableDataContain<int>(5, 11, "f2"));
        Assert.False(Tables.IsTableDataContain<uint>(5, 11, "f2") || Tables.IsTableDataContain<bool>(5, 11, "f2"));
    }

    [Fact]
    public void Records_are_used_again_and_come_empty()
    {
        var record = Tables.GetTableDataReq();
        Shared.Of<ScriptTables>().Rows = (_, _) =>
        {
            record.SetDoubleData("size", 0.5);
            return [record];
        };
        Assert.True(Tables.GetExlDataByID(1, 1));
        Assert.Equal(0.5, Tables.GetTableDataByID_double(1, 1, "size"));
        Assert.Same(record, Tables.GetTableDataReq());
        Assert.Equal((-1, null, 0), (record.fieldType, record.fieldName, record.doubleValue));
    }

    static TableDataReq Field(Action<TableDataReq> fill)
    {
        var record = Tables.GetTableDataReq();
        fill(record);
        return record;
    }
}
