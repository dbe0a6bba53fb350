/*
 * Checks the lookups of many table wrappers against small tables. Each entry in cases pairs a load
 * method, a read delegate, the expected result and the row containers to put into the package. One
 * theory runs an entry by name: it reads before loading, loads, compares, then loads and compares
 * again. Most results are turned into one line of text by Text, List or Effect, so several lookups
 * fit into a single comparison. Wrappers that report duplicate ids have a test of their own,
 * because the theory allows no logged errors.
 */
using System.Globalization;
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Protocol;

namespace Vorn.Game.Tests;

/// <summary>Each table wrapper's lookups, including how it handles duplicate ids and parses its cells.</summary>
public sealed class TableWrapperTests : IDisposable
{
    /// <summary>
    /// Keys name the case and often say which of several rows with the same id counts. In "monster:
    /// last" two rows share id 5 with levels 1 and 2, and 2 is expected; in "model: first" the
    /// speeds 1 and 2 give 1. One wrapper can mix both rules: in the morph case the skills come
    /// from the first row, the colour from the last and the entities from all. Only messages and
    /// expected values are built here; the delegates run later, once the test has a stage.
    /// </summary>
    static readonly Dictionary<string, Case> cases = new()
    {
        ["monster: last"] = new(MonsterTable.LoadData, () => MonsterTable.GetMonsEContByID(5)?.level, 2u,
            Table<MonsterEContCS>([new() { id = 5, level = 1 }, new() { id = 5, level = 2 }])),
        ["model: first"] = new(MonsterTable.LoadData, () => MonsterTable.GetModelInfoByMonsterID(5)?.speed, 1f,
            Table<MonsterEContCS>([new() { id = 5, model = 7 }]),
            Table<ModelInfoECont>([new() { id = 7, speed = 1 }, new() { id = 7, speed = 2 }])),
        ["monster: name"] = new(MonsterTable.LoadData, () => List(MonsterTable.GetSpecailNameArray(5)), "1 7 -2",
            Table<MonsterEContCS>([new() { id = 5, constName = "[1, 7,x,-2]" }])),
        ["career: last"] = new(ActorTable.LoadData, () => Text(
                ActorTable.GetBaseInfoUIntByID(3, "entityID", 0), ActorTable.GetBaseInfoUIntByID(3, "model", 2),
                ActorTable.GetBaseInfoUIntByID(3, "autospeed", 1), ActorTable.GetBaseInfoUIntByID(3, "movespeed", 1),
                ActorTable.GetBaseInfoStringByID(3, "offhand")), "4 6 250 0 bow",
            Table<CharactorBaseInfoECont>([new() { id = 3 },
                new() { id = 3, entityID = 4, entityID1 = 5, model2 = 6, autospeed = 250, movespeed = 9, offhand = "bow" }])),
        ["career: extra skills"] = new(ActorTable.LoadData, () => List(
                ActorTable.GetExtIdByEntityID(4)) + List(ActorTable.GetExtIdByEntityID(5))
                    + List(ActorTable.GetExtIdByEntityID(8)), "9 8 9",
            Table<CharactorBaseInfoECont>([new() { id = 1, entityID = 4, extraSkill = "[1]" },
                new() { id = 2, entityID = 4, extraSkill = "[9,8,9]" }, new() { id = 3, entityID = 4 },
                new() { id = 4, entityID = 8, extraSkill = "[1]" }])),
        ["morph: skills first, entities of all"] = new(MorphTable.LoadData, () =>
                List(MorphTable.GetMorphSkillByID(1)) + "|" + List(MorphTable.GetMorphEntity()) + "|"
                    + MorphTable.GetMorphColorByID(1).R,
            "101 102|6 5|1",
            Table<MorphECont>([new() { id = 1, entityID = 6 }, new() { id = 2 }, new() { id = 1, entityID = 5, valueR = 255 }]),
            Table<MorphSkillECont>([new() { id = 1, skill = "(101,102)" }, new() { id = 1, skill = "[7]" }])),
        ["boss: first, by monster"] = new(SnatchTable.LoadData, () => Text(
                SnatchTable.GetBossConfig(1)?.angPoint, SnatchTable.GetBossConfigByMosterId(9)?.id,
                SnatchTable.GetBossConfigByMosterId(-1)?.id),
            "5 2 ",
            Table<BossSpawnEContCS>([new() { id = 1, angPoint = 5 }, new() { id = 1, monsterTypeID = 9 },
                new() { id = 2, monsterTypeID = 9 }, new() { id = 3, monsterTypeID = 9 },
                new() { id = 4, monsterTypeID = uint.MaxValue }])),
        ["entity: last"] = new(EntityTable.LoadData, () => EntityTable.GetEntityID(2), 8u,
            Table<EntityIdECont>([new() { id = 2, entityId = 7 }, new() { id = 2, entityId = 8 }])),
        ["belongings: last"] = new(BelongingTable.LoadData, () => BelongingTable.GetBelongsByID(2)?.bodyId, 8u,
            Table<BelongingsECont>([new() { lookingId = 2 }, new() { lookingId = 2, bodyId = 8 }])),
        ["costume: first, by career and sex"] = new(CrossDressTable.LoadData, () => Text(
                CrossDressTable.GetModelInfoByID(2, 3, 2), CrossDressTable.GetModelInfoByID(2, 1, 1),
                CrossDressTable.GetModelInfoByID(2, 2, 1),
                CrossDressTable.GetModelInfoByID(2, 0, 1), CrossDressTable.GetModelInfoByID(2, 5, 2),
                CrossDressTable.GetAvatarIdByID(2, 1, 1)),
            "17 11 0 0 0 5",
            Table<ChangeClothesECont>([new() { id = 2, entityID2 = "[11, x, 13, 14, 15, 16, 17, 18]", belongingsID2 = "5" },
                new() { id = 2, entityID2 = "[1]" }])),
        ["follower: first row"] = new(FollowerTable.LoadData, () => Text(
                FollowerTable.GetBaseFollowerFloat("atktime"), FollowerTable.GetBaseFollowerFloat("walkgap"),
                FollowerTable.GetBaseFollowerString("walkgap"), FollowerTable.GetBaseFollowerString("idlerange")),
                "1.5 0 1,2 ",
            Table<FollowerBaseECont>([new() { atktime = 1.5f, walkgap = "1,2" }, new()])),
        ["baby: first, each entity once"] = new(BabyTable.LoadData, () =>
                List(BabyTable.GetbabyAllModels()) + "|" + BabyTable.GetBabyStageByID(1)?.entityId + "|"
                    + BabyTable.GetBaseBabyConfig(), "5 7|5|",
            Table<BabyStageECont>([new() { id = 1, entityId = 5 }, new() { id = 1, entityId = 7 },
                new() { id = 3, entityId = 5 }])),
        ["skill: last, its rush first"] = new(SkillTable.LoadData, () => Text(
                SkillTable.GetSkillSumByID(7)?.cd, SkillTable.GetRushGroupIDByEntityID(3),
                SkillTable.GetRushGroupIDByEntityID(4),
                SkillTable.GetSkillSumByID(-1)?.cd, SkillTable.GetAllAutoFightByJob()?.Count), "2 10 0 9 ",
            Table<SkillSumEContCS>([new() { id = 7, cd = 1 }, new() { id = 7, cd = 2 },
                new() { id = 10, type = 2, entityID = 3 }, new() { id = 11, type = 2, entityID = 3 },
                new() { id = uint.MaxValue, cd = 9 }])),
        ["buff: last, with its effect"] = new(done => Both(SceneFxTable.LoadData, BuffTable.LoadData, done), () =>
                Effect(BuffTable.GetBuffFxInfoByID(1)) + Effect(BuffTable.GetBuffFxInfoByID(2))
                    + Effect(BuffTable.GetBuffFxInfoByID(3)),
            "fire hand 2.5 True <1, 0, 2>;  -1 False <0, 0, 0>;  0 False <0, 0, 0>;",
            Table<SceneFxECont>([new() { id = 9, name = "fire", duration = 2.5f }]),
            Table<BuffEContCS>([new() { id = 1 },
                new() { id = 1, lastFx = 9, lastFxBone = "hand", fxNoBone = 1, fxoffset = "1,x,2" }, new() { id = 2 }])),
        ["scene effect: last"] = new(SceneFxTable.LoadData, () =>
                Effect(SceneFxTable.GetSceneFxInfoByID(9))
                    + List(SceneFxTable.GetFxList()), "ice Bip001_Spine1 -1 False <0, 1.5, 0>;ice",
            Table<SceneFxECont>([new() { id = 9, name = "fire" },
                new() { id = 9, name = "ice", duration = 3, fxoffset = "0,1.5" }, new() { id = 2, name = "ice" },
                new() { id = 3 }, new() { id = 0, name = "none" }])),
        ["fantasy: always at the spine"] = new(done => Both(SceneFxTable.LoadData, FantasyTable.LoadData, done), () =>
                Effect(FantasyTable.GetFantasyFxInfoByID(1)) + Effect(FantasyTable.GetFantasyFxInfoByID(2)),
            "fire Bip001_Spine1 -1 False <0, 0, 0>;  0 False <0, 0, 0>;",
            Table<SceneFxECont>([new() { id = 9, name = "fire", lastFxBone = "hand", fxoffset = "1,1,1" }]),
            Table<FantasyECont>([new() { id = 1, fx = 9 }])),
        ["interface effect: last"] = new(FxTable.LoadData, () => Text(
                FxTable.GetBaseInfoByTypeID(7)?.posx, FxTable.GetFootmarkByID(7)?.interval,
                FxTable.GetPreloadFxEcontList()?.Count) + List(FxTable.GetFxList()),
            "4 5 2a",
            Table<UIFxECont>([new() { id = 7 }, new() { id = 7, posx = 4, duration = 1, fx_cn_a = "a" },
                new() { id = 8, duration = 1, fx_cn_a = "a" }, new() { id = 9, fx_cn_a = "b" },
                new() { id = 10, duration = 1, fx_cn_a = "" }]),
            Table<FootMarkFxECont>([new() { id = 7 }, new() { id = 7, interval = 5 }]),
            Table<PreloadFxECont>([new() { id = 1 }, new() { id = 1 }])),
        ["weapon's glow"] = new(FowingLightTable.LoadData, () => FowingLightTable.GetFowingLightVo(1),
            new FowingLightVO { col = new Color(1, 0, 0, 0), speed = 2, range = 3 },
            Table<FowingLightECont>([new() { id = 1, valueR = 255, speed = 2, wide = 3 }])),
        ["outfit's glow"] = new(DressFlowLightTable.LoadData,
            () => DressFlowLightTable.GetDressFlowLightVo(1) is { } glow
                ? Text(glow.tillingBodyVector, glow.tillingHeadVector, glow.bodySpeedX, glow.headSpeedX, glow.headSpeedZ) : null,
            "<1, 3, 5, 0> <2, 4, 6, 0> 0.5 2 3",
            Table<DressFlowECont>([new()
            {
                // Cells hold one number for the body and one for the head, with spaces allowed.
                // The tilling vectors collect them across the cells: the body takes the first
                // numbers 1, 3, 5 and the head the second ones 2, 4, 6, with 0 as the fourth
                // component. The speeds 0.5 and 2 come from speedX in the same way. For speedZ,
                // which has three numbers, the head is expected to get 3, the last one, and not 2.
                id = 1, speedX = " [ 0.5 , 2 ]", speedZ = "[1,2,3]", tillingX = "[1,2]", tillingY = "[3,4]", tillingZ = "[5,6]",
            }])),
        ["robot"] = new(RobotTable.LoadData, () =>
                List(RobotTable.GetSkillsByCareer(1)) + "|" + RobotTable.GetRobPropertyByEffectID(5)?.atk + "|"
                    + List(RobotTable.GetSkillsByCareer(-1)),
            "5 5 0|1|",
            Table<RobPropertyECont>([new() { career = 1, skillEffect = 5, atk = 1 },
                new() { career = 1, skillEffect = 5, atk = 2 }, new() { career = 1 }, new() { career = uint.MaxValue }])),
        ["red name"] = new(PKRuleTable.LoadData,
            () => List(((int[])[-1, 20, 49, 50, 60, 200, 201]).Where(PKRuleTable.NeedShowRedName)), "50 60 200",
            Table<PkRuleECont>([new() { gap1 = 0, gap2 = 99 }, new() { gap1 = 50, gap2 = 200, redname = 1 }])),
        ["dungeon: last, at the position of the first"] = new(DupTable.LoadData, () => Text(
                DupTable.GetNewUserDupConfig()?.id, DupTable.GetFieldOfView(4), DupTable.GetFieldOfView(9),
                DupTable.GetDupWeatherByID(1)?.fx), "4 30 0 5",
            Table<DupConfigEContCS>([new() { id = 4 }, new() { id = 5, dupType = 3 },
                new() { id = 4, dupType = 3, fieldOfView = 30 }]),
            Table<DupWeatherECont>([new() { id = 1, fx = 5 }, new() { id = 1, fx = 6 }])),
        ["map: first"] = new(MapUnlockTable.LoadData, () => MapUnlockTable.GetMapUnlockByID(1)?.level, 5u,
            Table<MapUnlockECont>([new() { id = 1, level = 5 }, new() { id = 1 }])),
        ["area"] = new(GradeRangeTable.LoadData, () =>
                GradeRangeTable.GetGradeRangeListByMapID(1)?.Count + "|"
                    + GradeRangeTable.GetGradeRangeListByMapID(2)?.Count, "2|0",
            Table<GradeRangeECont>([new() { id = 1, mapId = 1 }, new() { id = 2, mapId = 1 }])),
        ["peak level"] = new(PeakLvlTable.LoadData, () => List(
                ((int[])[-1, 0, 100, 101, 150, 151, 1000]).Select(PeakLvlTable.GetPeakDecreaseLvl)) + "|"
                    + PeakLvlTable.getPlayerFormatLvl(105, false, true)
                + "|" + PeakLvlTable.getPlayerFormatLvl(105, false, false) + "|"
                    + PeakLvlTable.getPlayerFormatLvl(50, false, true),
            "0 0 0 100 100 140 140|[012#01#abc#s]5|[012#01#abc#s]|50",
            Table<PeakLvlECont>([new() { dependLvl = 100, decreaseLvl = 100, icon = "abc" },
                new() { dependLvl = 150, decreaseLvl = 140 }])),
        ["function: last"] = new(FuncTable.LoadData, () => FuncTable.GetFuncConfigByID(101)?.title, 6u,
            Table<FuncEContCS>([new() { id = 101, title = 5 }, new() { id = 101, title = 6 }])),
        ["outline: last"] = new(OutLineTable.LoadData, () => OutLineTable.GetOutLineEcont(3)?.outlineColor, "#2",
            Table<OutlineECont>([new() { id = 3, outlineColor = "#1" }, new() { id = 3, outlineColor = "#2" }])),
        ["emote: first"] = new(ExpressionTable.LoadData, () => ExpressionTable.GetExpressionConfigByID(3)?.tag, "a",
            Table<ExpressionPropECont>([new() { id = 3, tag = "a" }, new() { id = 3, tag = "b" }])),
        ["cheer: first"] = new(MarryTable.LoadData, () => MarryTable.GetWeddingCheerECont(3)?.des, 1u,
            Table<WeddingCheerECont>([new() { id = 3, des = 1 }, new() { id = 3, des = 2 }])),
        ["partner's name: last"] = new(MarryNickTable.LoadData, () => MarryNickTable.GetNickNameECont(3), "text 2 of {0}",
            Table<NickNameECont>([new() { id = 3, nickName = 1 }, new() { id = 3, nickName = 2 }])),
        ["tutorial: last, as parts of a list"] = new(GuideTable.LoadData, () =>
                List(GuideTable.GetGuideUINamePathByID(7)) + "|" + List(GuideTable.GetGuidePointTypeByID(1)) + "|"
                    + List(GuideTable.GetGuidePointTypeByID(2)),
            "panel button|2  3|",
            Table<GuideUINameECont>([new() { id = 7 }, new() { id = 7, uiName = "[panel,button]" }]),
            Table<GuidePointTypeECont>([new() { id = 1, pointerType = "[2, 3]" }, new() { id = 2, pointerType = "[]" }])),
        ["icon: last, its slots by area"] = new(MainIconTable.LoadData, () => Text(
                MainIconTable.GetMainIconECont(5)?.posId, MainIconTable.GetPosTypeCount(1), MainIconTable.GetPosTypeCount(2),
                MainIconTable.GetMainPosECont(101)?.showPosX) + "|" + List(MainIconTable.funcIdList), "101 2 0 10|5 5",
            Table<MainIconECont>([new() { id = 5 }, new() { id = 5, posId = 101 }]),
            Table<MainPosECont>([new() { id = 100 }, new() { id = 101, showPosX = 10 }])),
        ["intrusion: first"] = new(IntrutionTable.LoadData, () => Text(
                IntrutionTable.GetConfig(2)?.task, IntrutionTable.GetIcon(2), IntrutionTable.GetIcon(3)), "1  ",
            Table<IntrusionPlunderECont>([new() { id = 2, task = 1 }, new() { id = 2 }, new() { id = 3 }])),
        ["dialogue"] = new(StoryDialogTable.LoadData, () => List(StoryDialogTable.GetStoryActList(1)), "11 12",
            Table<StoryDialogECont>([new() { id = 1, entityId = "[ 11 , 12 ]" }])),
    };

    /// <summary>
    /// xUnit creates a new instance of the class for each case and disposes it afterwards, so each
    /// case starts with its own game and an empty package.
    /// </summary>
    readonly TableStage stage = new();

    /// <summary>
    /// MemberData needs a public static member. Passing just the key keeps the argument a plain
    /// string that the test runner can show and serialise, which the delegates in a case are not.
    /// </summary>
    public static TheoryData<string> Names => [.. cases.Keys];

    public void Dispose() => stage.Dispose();

    [Theory]
    [MemberData(nameof(Names))]
    public void Each_wrapper_returns_the_expected_values(string name)
    {
        // The order follows the parameters of the Case record; its generated deconstruction ties
        // the two together.
        var (load, read, expected, tables) = cases[name];
        // Replaces the scripts' text lookup, so a text reveals the id it was fetched by. In the
        // case of the partner's name the last row has text id 2, and the wrapper turns %s into
        // {0}, giving "text 2 of {0}".
        Shared.Of<ScriptTables>().Text = static (_, id) => $"text {id} of %s";
        // Before loading, lookups find nothing and log no error.
        _ = read();
        // A case may supply only some of the files that its load method reads:
        // MonsterTable.LoadData gets a monster and a model table in one case and just the monster
        // table in others, and must finish either way.
        foreach (var table in tables) stage.Put(table);
        stage.Load(load);
        // Boundaries are part of the expected values. With the gap from 50 to 200, the red name
        // shows at 50 and 200 but not at 49 or 201. In the peak level case, level 100 is still
        // lowered by 0 and level 101 by 100, so level 105 is shown as 5.
        Assert.Equal(expected, read());
        // Loading again must replace the rows and not append to them. The area case counts two
        // rows for map 1, and the icon case lists "5 5" for its two rows; leftovers from the first
        // load would double both.
        stage.Load(load);
        Assert.Equal(expected, read());
        // Duplicate rows are present in many cases, so this also requires that those wrappers
        // accept them silently.
        Assert.Empty(stage.Game.Errors);
    }

    [Fact]
    public void First_row_wins_among_duplicate_ids()
    {
        stage.Put(Table<SnareECont>([new() { id = 5, radius = 1 }, new() { id = 5, radius = 2 }]));
        stage.Load(SnareTable.LoadData);
        // The effects must be in the package before SkillTable.LoadData, which reads them together
        // with the skills. The second row with id 5 has empty cells, so the assertions on the
        // numbers and the offset fail if it wins.
        stage.Put(Table<SkillEffectEContCS>([new() { id = 5, hurtDT = "[0.1,0.2]", offset = "[1,2,3]" }, new() { id = 5 },
            new() { id = 6, hurtDT = "[]" }]));
        stage.Load(SkillTable.LoadData);
        Assert.Equal(1, SnareTable.GetSnareByID(5)?.radius);
        var effect = SkillTable.GetSkillRangeByID(5)!;
        Assert.Equal([0.1f, 0.2f], effect.hurtDT!);
        Assert.Equal(new Vector3(1, 2, 3), effect.offset);
        // An empty list of times becomes a single 0, so the effect still has one entry. The
        // tutorial case differs: there "[]" gives an empty list.
        Assert.Equal([0], SkillTable.GetSkillRangeByID(6)!.hurtDT!);
        // Each of the two wrappers logs its duplicate once, with its own wording, in the order of
        // the loads; row 6 adds nothing.
        Assert.Equal(["Duplicate SnareECont id 5.", "skill id重复:5"], stage.Game.Errors);
    }

    /// <summary>Loads a table after the table that it depends on.</summary>
    static void Both(Action<Action<bool>> first, Action<Action<bool>> second, Action<bool> done) => first(_ => second(done));

    /// <summary>
    /// Writes the fields of an effect with invariant number formats, so 2.5 looks the same under
    /// any system language. Offsets keep the position of bad or missing numbers as 0: "1,x,2" gives
    /// &lt;1, 0, 2&gt; and "0,1.5" gives &lt;0, 1.5, 0&gt;. The time tells three results apart in
    /// the buff case: 2.5 from the linked scene effect, -1 for a buff without an effect, and 0 for
    /// an unknown buff.
    /// </summary>
    static string Effect(BindArtEffectVO effect) => string.Create(CultureInfo.InvariantCulture,
        $"{effect.effectName} {effect.parentBoneName} {effect.lastTime} {effect.notFollowPos} {effect.offsetPos};");

    /// <summary>
    /// Joins separate lookup results with spaces. A null leaves an empty place instead of
    /// vanishing: the boss case expects "5 2 " with a space at the end, because no boss is found
    /// for monster -1. The skill case does find its row for -1, since uint.MaxValue is -1 converted
    /// to uint.
    /// </summary>
    static string Text(params object?[] values) => List(values);

    /// <summary>
    /// A null list and an empty one both give an empty string, so these cases cannot tell them
    /// apart. Whether bad cells are dropped shows in the output: "[1, 7,x,-2]" becomes "1 7 -2",
    /// while the costume list keeps the place of x as 0, so that career 3 of sex 2 still finds the
    /// seventh entry, 17. Spaces can survive too: "[2, 3]" gives "2  3" in the tutorial case,
    /// because the second part is " 3".
    /// </summary>
    static string List<T>(IEnumerable<T>? values) =>
        string.Join(' ', (values ?? []).Select(static value => Convert.ToString(value, CultureInfo.InvariantCulture)));

    /// <summary>Wraps rows in the container message of their table file.</summary>
    static Message Table<T>(List<T> rows) where T : Message
    {
        // The container is found by name, as SnareECont_Assemble for rows of type SnareECont.
        // Single throws if there is no such type, so a misspelt or unregistered row type fails at
        // once.
        var table = MessageTypes.All.Single(static type => type.Name == $"{typeof(T).Name}_Assemble").Create();
        // The list is found by its type because its property name differs between containers. This
        // needs exactly one List<T> property for the row type.
        var list = table.GetType().GetProperties().Single(static member => member.PropertyType == typeof(List<T>));
        ((List<T>)list.GetValue(table)!).AddRange(rows);
        // The container's class name later determines the file name in the package:
        // SnareECont_Assemble is stored as snareecont.
        return table;
    }

    /// <summary>
    /// Load receives a callback that must be called when all files of the case are ready. Read runs
    /// three times, the first time before any table exists, so it has to cope with null results,
    /// hence the many ?. operators in the cases. Expected has the type that the lookup returns,
    /// such as 2u for a uint or 1f for a float.
    /// </summary>
    sealed record Case(Action<Action<bool>> Load, Func<object?> Read, object Expected, params Message[] Tables);
}
