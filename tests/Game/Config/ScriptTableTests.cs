/*
 * Checks the lookups whose rows come from the scripts, and how the results are cached. Each test
 * replaces delegates on the shared ScriptTables object, which stand in for the scripts, and then
 * calls table wrappers or TableManager. A row arrives as a list of TableDataReq records, one per
 * field, and TableManager stores their values by table, row key, field name and type. The requests
 * list records what reached the delegates, so its length tells a cached answer from a fetched one.
 */
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class ScriptTableTests : IDisposable
{
    readonly GameStage stage = new();
    readonly List<(uint, int)> requests = [];

    /// <summary>
    /// Default script data for every table number. Key 5 is a row with two fields, and key 0 stands
    /// for a whole table: nine int fields named f0, f1, f2 in turn with the values 0 to 8, which
    /// make three rows of three. Other keys return an empty list, meaning that the row does not
    /// exist.
    /// </summary>
    public ScriptTableTests() => Shared.Of<ScriptTables>().Rows = (table, key) =>
    {
        requests.Add((table, key));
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
    public void Row_is_requested_once()
    {
        Assert.Equal([70u, 70u], new[] { 5, 5 }.Select(ErrorTextTable.GetTextByID));
        // The absent row 6 is remembered as well, so its second lookup causes no request.
        Assert.Equal([0u, 0u], new[] { 6, 6 }.Select(ErrorTextTable.GetTextByID));
        Assert.Equal([(3u, 5), (3u, 6)], requests);
        // A missing field is requested again, because the scripts may add it later. A missing row is not.
        Assert.Equal([0u, 0u], new[] { 5, 5 }.Select(id => ErrorTextTable.GetErrorTextUIntByID(id, "other")));
        // Two requests from above plus one for each of the two lookups of the missing field.
        Assert.Equal(4, requests.Count);
    }

    [Fact]
    public void Without_scripts_lookups_return_and_cache_nothing()
    {
        var scripts = Shared.Of<ScriptTables>();
        var rows = scripts.Rows;
        // A null result means that no scripts answered, unlike an empty list, which means that the
        // row is missing and is remembered as such.
        scripts.Rows = static (_, _) => null;
        Assert.Equal(["#", "#", "#", "#"], FontInfoTable.GetFontConfigGradient(5));
        scripts.Rows = rows;
        // The real value appears only because the null result was not cached. The field leftup
        // fills the first of the four colours; absent fields leave a bare #.
        Assert.Equal(["#FF0000", "#", "#", "#"], FontInfoTable.GetFontConfigGradient(5));
    }

    [Fact]
    public void Fields_of_a_whole_table_are_distributed_to_its_rows()
    {
        Tables.SetTableFieldNum(5, 3);
        // The first field count set for a table stays in force: nine fields at 3 per row give the
        // three keys expected below.
        Tables.SetTableFieldNum(5, 4);
        Assert.True(Tables.GetExlListData(5, 10));
        Assert.Equal([10, 11, 12], Tables.GetTableDic_int()![5].Keys);
        // Row 11 holds the second group of fields, with the values 3, 4 and 5, so f2 is 5. Row 13
        // lies past the end and reads as 0.
        Assert.Equal((5, 0), (Tables.GetTableDataByID_int(5, 11, "f2"), Tables.GetTableDataByID_int(5, 13, "f0")));
        Assert.True(Tables.IsTableDataContain<int>(5, 11, "f2"));
        // Values are kept apart by type, so a field stored as int is not found as uint or bool.
        Assert.False(Tables.IsTableDataContain<uint>(5, 11, "f2") || Tables.IsTableDataContain<bool>(5, 11, "f2"));
    }

    [Fact]
    public void Negative_field_count_still_gives_each_row_its_own_key()
    {
        Tables.SetTableFieldNum(5, -3);
        Assert.True(Tables.GetExlListData(5, 10));
        // The nine fields still form groups of three, but the keys count down from 10.
        Assert.Equal([10, 9, 8], Tables.GetTableDic_int()![5].Keys);
    }

    [Fact]
    public void Pooled_records_are_cleared_before_reuse()
    {
        // The record is taken from the pool before the request and handed back through Rows.
        // TableManager copies out its value and returns it to the pool, so code that supplies a
        // record must not use it afterwards.
        var record = Tables.GetTableDataReq();
        Shared.Of<ScriptTables>().Rows = (_, _) =>
        {
            record.SetDoubleData("size", 0.5);
            return [record];
        };
        Assert.True(Tables.GetExlDataByID(1, 1));
        Assert.Equal(0.5, Tables.GetTableDataByID_double(1, 1, "size"));
        // The pool hands out the same instance again, with its type, name and value reset;
        // otherwise a field of the previous row could leak into the next.
        Assert.Same(record, Tables.GetTableDataReq());
        Assert.Equal((-1, null, 0), (record.fieldType, record.fieldName, record.doubleValue));
    }

    /// <summary>The table and type that each lookup reads; the scripts identify tables only by number.</summary>
    [Fact]
    public void Each_lookup_reads_its_own_table()
    {
        // Every answer encodes the table number differently for each type: for table 10 the uint
        // is 10, the string "10", the int -10 and the float 5. A lookup that reads the wrong table
        // or type therefore returns a value that does not match. To cover another lookup, list it
        // beside its table number.
        Shared.Of<ScriptTables>().Rows = static (table, _) =>
        [
            Field(record => record.SetUIntData("f", table)), Field(record => record.SetStringData("f", $"{table}")),
            Field(record => record.SetIntData("f", -(int)table)), Field(record => record.SetFloatData("f", table / 2f)),
            Field(record => record.SetULongData("expmax", table)), Field(record => record.SetUIntData("id", 1)),
        ];
        (uint Table, Func<int, string, uint> Read)[] numbers =
        [
            (2, FontInfoTable.GetFontInfoUIntByID), (9, NPCTable.GetNpcEContUIntByID),
            (10, NPCFollowTable.GetNpcFollowEContUIntByID), (14, MountTable.GetMountModelEContUIntByID),
            (19, FollowerTable.GetFollowerStageUIntByID), (20, WingTable.GetWingEcontUIntByID),
            (21, TitleTable.GetTitleDataUIntByID), (22, CreateRoleTable.GetRoleConfigUIntByID), (23, HonorTable.GetHonorUIntByID),
            (26, CollectTable.GetCollectUIntByID), (27, StoryTable.GetStoryUIntByID), (33, ProfileTable.GetProfileUIntByID),
            (36, TotemTable.GetTotemEContByID), (38, FollowerTalkTable.GetFollowerTalkTableEContByID),
            (39, DemonKidTable.getDemonKidBaseEContUIntByID), (40, DemonKidTable.getDemonKidEContUIntByID),
            (41, MedalHonorTable.getMedalFxEContUIntByID), (42, HaloTable.GetFollowerHaloFxEContUIntByID),
            (43, HaloTable.GetBabyHaloFxEContUIntByID), (45, FruitTable.GetFruitImageEContByID),
            (46, DragonTable.GetDragonEContUIntByID), (47, ProfileTable.GetProfileHeadUIntByID),
        ];
        // The row id 7 has no influence, because the delegate ignores the key.
        Assert.Equal(numbers.Select(lookup => lookup.Table), numbers.Select(lookup => lookup.Read(7, "f")));
        (uint Table, Func<int, string, string> Read)[] texts =
        [
            (4, UIIDTable.GetImgIDStringByID), (6, UIIDTable.GetAudioByID), (9, NPCTable.GetNpcEContStringByID),
            (10, NPCFollowTable.GetNpcFollowEContStringByID), (14, MountTable.GetMountModelEContStringByID),
            (21, TitleTable.GetTitleDataStringByID), (23, HonorTable.GetHonorStringByID), (26, CollectTable.GetCollectStringByID),
            (27, StoryTable.GetStoryStringByID), (39, DemonKidTable.getDemonKidBaseEContStringByID),
            (40, DemonKidTable.getDemonKidEContStringByID), (44, FruitTable.GetFruitEContStringByID),
            (46, DragonTable.GetDragonEContStringByID),
        ];
        Assert.Equal(texts.Select(lookup => $"{lookup.Table}"), texts.Select(lookup => lookup.Read(7, "f")));
        Assert.Equal((-23, -46), (HonorTable.GetHonorIntByID(7, "f"), DragonTable.GetDragonEContIntByID(7, "f")));
        Assert.Equal(5, NPCFollowTable.GetNpcFollowEContFloatByID(7, "f"));
        Assert.Equal(19.5f, DemonKidTable.getDemonKidBaseEContFloatByID(7, "f"));
        // The experience comes from the ulong field expmax, which carries the table number 8.
        Assert.Equal(8u, ActorTable.GetMaxExpByLevel(7));
    }

    [Fact]
    public void Row_exists_when_the_scripts_have_it()
    {
        Func<int, bool>[] tests =
        [
            NPCTable.ContainData, MountTable.IsContainMountModelECont, WingTable.IsContainWingEcont,
            HonorTable.IsContainHonorData, TitleTable.IsContainTitleData, CreateRoleTable.IsContainRoleConfig,
            CollectTable.IsContainCollectData, StoryTable.IsContainStoryData,
        ];
        Assert.All(tests, static has => Assert.True(has(5)));
        // The second call runs only if the first returned false, and it must be answered from the
        // cache.
        Assert.All(tests, static has => Assert.False(has(6) || has(6)));
        // One request for row 5 and one for row 6 per lookup; the total also requires that no two
        // lookups share a table.
        Assert.Equal(2 * tests.Length, requests.Count);
        Assert.Empty(StoryTable.GetStoryActionList(6));
    }

    [Fact]
    public void Item_properties_are_cached_unless_empty()
    {
        var (result, count) = ("5", 0);
        // The item delegate ignores its arguments and returns the current result, so count shows
        // which properties were fetched again.
        Shared.Of<ScriptTables>().Item = (_, _) =>
        {
            count++;
            return result;
        };
        Assert.Equal(("5", "5", 5u, 5u), ItemProperties());
        result = "";
        ItemTable.ClearCachedText();
        // Clearing the cached text affects the name but not the model or the numbers. This makes
        // the fifth request, and its empty result is not kept.
        Assert.Equal(("", "5", 5u, 5u), ItemProperties());
        result = "-1";
        // Text that is no valid uint gives 0 and is not cached, while the name, empty before, now
        // keeps "-1".
        Assert.Equal((0u, "-1"), (ItemTable.GetQua(2), ItemTable.GetName(1)));
        result = "7";
        Assert.Equal((7u, "-1"), (ItemTable.GetQua(2), ItemTable.GetName(1)));
        // Four first fetches, one after clearing, two while the result is "-1", and one more for
        // the quality that was not cached.
        Assert.Equal(8, count);

        static (string?, string?, uint, uint) ItemProperties() =>
            (ItemTable.GetName(1), ItemTable.GetModel(1), ItemTable.GetQua(1), ItemTable.GetType(1));
    }

    [Fact]
    public void Some_rows_are_looked_up_by_content()
    {
        // The keys join table number, field names and values with spaces. The score lookup
        // contributes no field name, hence the two spaces after 35. A volume of 0 for drum is a
        // found value, as a missing sound gives 1.
        var rows = new Dictionary<string, float> { ["34 audio_cn_a drum"] = 0, ["35  9 2"] = 40 };
        Shared.Of<ScriptTables>().RowWhere = (table, fields, values) =>
        {
            requests.Add((table, 0));
            return rows.TryGetValue($"{table} {string.Join(' ', fields)} {string.Join(' ', values)}", out var value)
                ? [new TableDataReq { floatValue = value, uintValue = (uint)value }] : [];
        };
        // A volume is always cached; a score is requested again only if it was missing.
        Assert.Equal([0, 0, 1, 1], new[] { "drum", "drum", "bell", "bell" }.Select(UIIDTable.GetAudioVolumeByName));
        Assert.Equal([40u, 40u, 0u, 0u], new[] { 2, 2, 3, 3 }.Select(area => CrossTerritoryTable.GetParticipateScore(9, area)));
        // One request each for drum, bell and area 2, and two for the missing area 3.
        Assert.Equal(5, requests.Count);
    }

    [Fact]
    public void Resident_panels_are_requested_once()
    {
        Shared.Of<ScriptTables>().Rows = (table, key) =>
        {
            requests.Add((table, key));
            return [Field(record => record.SetStringData("name", "bag")), Field(record => record.SetStringData("name", "map"))];
        };
        // One field per row must be set first, so that the two name fields become two rows.
        Tables.SetTableFieldNum(5, 1);
        // Names are compared with case, so Map is not resident although map is.
        Assert.Equal([true, true, false], new[] { "bag", "map", "Map" }.Select(UIIDTable.isResidentUI));
        Assert.Equal([(5u, 0)], requests);
    }

    /// <summary>
    /// Takes a record from TableManager's pool and fills one field; the record goes back to the
    /// manager with the returned row.
    /// </summary>
    static TableDataReq Field(Action<TableDataReq> fill)
    {
        var record = Tables.GetTableDataReq();
        fill(record);
        return record;
    }
}
