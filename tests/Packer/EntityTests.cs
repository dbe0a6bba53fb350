/*
 * Tests how .entity sources are packed into entity configurations and how mistakes in them, or in
 * the game tables around them, are reported. The constructor writes all that the sample wolf
 * refers to: skeleton, clips, parts, an effect, a sound and two tables of ids. Tests then write
 * the wolf itself, either as it is and load the result through Pack, or with one fragment replaced
 * and compare the position and text of the problem. The last test swaps in fuller tables and
 * breaks one row at a time.
 */
using System.Numerics;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Packing.Tests;

public sealed class EntityTests : IDisposable
{
    /// <summary>
    /// Valid as it stands. The mistake cases replace fragments of this text and expect exact lines
    /// and columns, so any edit here shifts their positions.
    /// </summary>
    const string Wolf = """
        shared beast
          idle idle | move run | hit hit | die die
        entity 7 monster wolf
          parts wolf_grey0
          camera 0 2 1 look 1 fov 40 | camera 0 1 5
          use beast
          skill 11
            motion bite key .3
              strike 21 at .2 warn | combo .1 .25
              effect fx_bite at .1 on jaw offset 0 0 1 | impact fx_bite
              sound audio_bark at .15 | shake .2 at .2 for .5
            motion snap
        """;

    readonly PackWorkspace workspace = new();

    public EntityTests()
    {
        // Holds jaw, which the bite effect names, and Bip001_Spine1, where the impact effect ends
        // up without naming a bone.
        workspace.Write("actor/go/bone_wolf.template.json",
            """{ "children": [{ "name": "Bip001_Spine1", "children": [{ "name": "jaw" }] }] }""");
        // All states share one clip, but hit and snap play at speed 2 and so last half as long.
        var states = new[] { ("idle", 1), ("run", 1), ("hit", 2), ("die", 1), ("bite", 1), ("snap", 2) }
            .Select(state => $$"""{ "name": "{{state.Item1}}", "clip": "ani/any", "speed": {{state.Item2}} }""");
        workspace.Write("actor/animator/atrl_charactor_wolf.controller.json",
            $$"""{ "states": [{{string.Join(',', states)}}] }""");
        // At 0.6 s, bite lasts 0.6 s and hit 0.3 s. Several expected times and messages depend on
        // this length.
        workspace.Write("ani/any.clip", ClipFormat.Write(new AnimationClip { Length = 0.6f }));
        // The wolf wears only wolf_grey0. The other two exist so that a case can fail for using a
        // wrong part rather than a missing one.
        foreach (var part in new[] { "wolf_grey0", "wolf_mask1", "fox0" })
        {
            workspace.Write($"actor/part/part_{part}.PartAsset.json", "{}");
        }
        workspace.Write("fx/go/fx_bite.template.json", "{}");
        workspace.Write("audio/audio_bark.template.json", "{}");
        // Contains just the ids that the wolf uses, so skill 12 and strike 22 are unknown.
        workspace.Write("exlfile/skillsumecontcs.table.json", """[["id"], [11]]""");
        workspace.Write("exlfile/skilleffectecontcs.table.json", """[["id"], [21]]""");
    }

    public void Dispose() => workspace.Dispose();

    /// <summary>
    /// Packs the workspace, which must give no problems, and loads entity 7 from its bundle.
    /// </summary>
    EntityVO Pack()
    {
        Assert.Empty(workspace.Pack().Problems);
        using var loader = new BundleLoader(workspace.Output);
        return (EntityVO)loader.Open("actor/config/entity_7.bndl").LoadAll()[0];
    }

    /// <summary>
    /// Returns the first group of a state; the state's number is its index in the array.
    /// </summary>
    static GroupInGroups Group(EntityVO entity, EntityState state) =>
        entity.groupsInStateArray![(int)state].groupInGroupsArray![0];

    [Fact]
    public void Entity_gets_all_states_default_levels_and_its_events()
    {
        workspace.Write("wolf.entity", Wolf);
        var wolf = Pack();
        // All twelve states are present in order, including those the source doesn't mention.
        Assert.Equal(Enumerable.Range(0, 12), wolf.groupsInStateArray!.Select(state => state.groupType));
        // The camera at (0, 2, 1) looks at height 1, so it drops 1 m over 1 m, a pitch of 45
        // degrees, and faces back along z, a yaw of 180.
        Assert.True(Vector3.Distance(new Vector3(45, 180, 0), wolf.previewCamArray![0].dir) < 0.01);
        var skill = Group(wolf, EntityState.Skill);
        var bite = skill.motionInGroupList![0];
        // The source gives no levels, so these are the defaults: 3 for the skill and 9 for dying.
        Assert.Equal((11, 3, 9), (skill.groupID, skill.groupLevel, Group(wolf, EntityState.Die).groupLevel));
        // Around the group's level of 3, the motion has 4 before its key frame and 2 after it.
        Assert.Equal(
            new BaseMotionData { aniName = "bite", aniTime = 0.6f, keyFrameTime = 0.3f, beforeLevel = 4, afterLevel = 2 },
            bite.currentMotionData);
        Assert.Equal((21, 0.2f, true), (bite.rangevoList![0].skillRangeVOID, bite.rangevoList[0].castTime, bite.needShowAlarm));
        var combo = Assert.Single(bite.logicPair!);
        // The source says "combo .1 .25", but the two times are stored in reverse order.
        Assert.Equal([0.25f, 0.1f], combo.condition.parm!);
        // A combo leads to the next motion of the same group, here snap.
        Assert.Equal((11, skill.motionInGroupList[1].motionID), (combo.cause.toPlayGroupID, combo.cause.toPlaySkillID));
        // The first effect sits on the named bone of the wolf. The impact effect is marked for the
        // target and gets the default bone.
        Assert.Equal(
            [("jaw", false), ("Bip001_Spine1", true)],
            bite.artEffectVOList!.Select(effect => (effect.parentBoneName, effect.isFXForTarget)));
        Assert.True(bite.audioVOList![0].lastTime > 0);
        // "shake .2 at .2 for .5" gives a curve that lasts 0.5 s, starts and ends at 0 and swings
        // to -0.2 at its second key.
        var shake = bite.camShakeVOList![0].yCurve!;
        Assert.Equal((0.5f, 0, -0.2f, 0), (shake.EndTime, shake.Evaluate(0), shake.Keys[1].Value, shake.Evaluate(0.5f)));
    }

    [Fact]
    public void Motion_lengths_follow_the_clip_and_the_speed_of_its_state()
    {
        workspace.Write("wolf.entity", Wolf);
        // The clip's 0.6 s at speed 2 take 0.3 s.
        Assert.Equal(0.3f, Group(Pack(), EntityState.Hit).motionInGroupList![0].currentMotionData.aniTime);
        // Only the clip changes, not the entity source, yet the next pack must give 1 / 2 = 0.5 s.
        workspace.Write("ani/any.clip", ClipFormat.Write(new AnimationClip { Length = 1 }));
        Assert.Equal(0.5f, Group(Pack(), EntityState.Hit).motionInGroupList![0].currentMotionData.aniTime);
    }

    /// <summary>
    /// Each case swaps one fragment of Wolf for a mistake. Some break a rule between values: "at
    /// .3" puts the strike on the key frame instead of before it, "at .7" lies past the 0.6 s of
    /// bite, and "die hit" uses a motion of 0.3 s where 0.4 s are needed.
    /// </summary>
    [Theory]
    [InlineData("monster wolf", "monster dog", "3:18: There is no skeleton 'dog'.")]
    [InlineData("wolf_grey0", "wolf_red0", "4:9: There is no part 'wolf_red0'.")]
    [InlineData("wolf_grey0", "wolf_mask1", "4:9: The body comes first")]
    [InlineData("wolf_grey0", "fox0", "4:9: The game only puts parts with 'wolf'")]
    [InlineData("move run", "move trot", "2:20: Skeleton 'wolf' has no clip 'trot'.")]
    [InlineData("on jaw", "on tail", "10:31: Skeleton 'wolf' has no bone 'tail'.")]
    [InlineData("impact fx_bite", "impact fx_gore", "10:57: There is no effect 'fx_gore'.")]
    [InlineData("audio_bark", "audio_howl", "11:13: There is no sound 'audio_howl'.")]
    [InlineData("monster wolf", "1 wolf", "3:10: Expected one of player, monster")]
    [InlineData("skill 11", "skill 12", "7:9: 'skillsumecontcs' has no 12.")]
    [InlineData("strike 21", "strike 22", "9:14: 'skilleffectecontcs' has no 22.")]
    [InlineData("at .2 warn", "at .3", "9:20: A strike must come before the key frame")]
    [InlineData("at .15", "at .7", "11:27: 'bite' lasts 0.6 s.")]
    [InlineData("motion snap", "", "9:30: There is no next motion")]
    [InlineData("motion snap", "motion run", "12:5: The game loops 'run'")]
    [InlineData("skill 11", "skill 11 levels 3 3 2", "8:5: The level before the key frame must exceed")]
    [InlineData("die die", "die hit", "2:36: 'hit' must last at least 0.4 s")]
    [InlineData(" | hit hit", "", "3:1: The role Monster needs 1 'hit', found 0.")]
    [InlineData("hit hit", "hit hit | knock hit", "3:1: Being knocked up needs 3 'knock', found 1.")]
    [InlineData(" | camera 0 1 5", "", "3:1: Previews need two cameras")]
    [InlineData("die die", "use beast", "2:36: 'beast' uses itself.")]
    [InlineData("motion snap", "motion snap\nentity 7 model wolf\n  parts wolf_grey0", "13:1: Entity 7 is defined twice.")]
    public void Mistakes_are_reported_with_their_position(string text, string mistake, string expected)
    {
        workspace.Write("wolf.entity", Wolf.Replace(text, mistake));
        // Single demands that one mistake gives one message, without others that merely follow
        // from it.
        Assert.StartsWith($"wolf.entity:{expected}", Assert.Single(workspace.Pack().Problems).ToString());
    }

    /// <summary>
    /// Each case edits one table and names the table to be blamed, which can be another one. With a
    /// strike distance of 1.5 in skilleffectecontcs, for example, skill 11 is reported in
    /// skillsumecontcs, because its castDist of 2 reaches further than its strike.
    /// </summary>
    [Theory]
    [InlineData("skilleffectecontcs", "[21, 2,", "[21, 4,", "skilleffectecontcs", "'catchType' must be")]
    [InlineData("skilleffectecontcs", "3, 90", "3, 4", "skilleffectecontcs", "The shape has no area")]
    [InlineData("skilleffectecontcs", "-3, 3", "-1, 3", "skilleffectecontcs", "'minDis' must be -maxDis")]
    [InlineData("skilleffectecontcs", "[0,0,0]", "[0,0,0.5]", "skilleffectecontcs", "An 'offset'")]
    [InlineData("skilleffectecontcs", "2, 1, ", "0, 1, ", "skilleffectecontcs", "'targetCamp' must be 2")]
    [InlineData("skilleffectecontcs", "2, 1, ", "2, 2, ", "skilleffectecontcs", "'atkTimes' must be 1")]
    [InlineData("skilleffectecontcs", "[0]", "[0;1]", "skilleffectecontcs", "'hurtDT' needs")]
    [InlineData("skilleffectecontcs", "20000", "0", "skilleffectecontcs", "A 'chance' below")]
    [InlineData("skilleffectecontcs", "-3, 3", "-1.5, 1.5", "skillsumecontcs", "Strike 21 does not cover")]
    [InlineData("skillsumecontcs", "[11, 1, 0,", "[11, 1, 0.6,", "skillsumecontcs", "A combo must have no 'cd'")]
    [InlineData("skillsumecontcs", "[11, 1,", "[11, 2,", "skillsumecontcs", "A double tap casts only")]
    [InlineData("skillsumecontcs", "2, 1]", "2, 0]", "autofightecont", "Skill 11 needs 'needTarget' 1")]
    [InlineData("skillsumecontcs", "2, 1]", "2, 1, 1000, 2]", "skillsumecontcs", "A skill ends with its dash")]
    [InlineData("constecont", "50956", "1", "skillsumecontcs", "'castDist' must be below constant 50956")]
    [InlineData("autofightecont", "[[12],[11]]", "[[11],[12]]", "autofightecont", "The last skill must be the basic")]
    [InlineData("autofightecont", "[1, ", "[2, ", "charactorbaseinfoecont", "'autofightecont' needs a row")]
    [InlineData("charactorbaseinfoecont", "[12]", "[]", "autofightecont", "Skill 12 is neither")]
    [InlineData("monsterecontcs", "7, 3]", "7, 0]", "monsterecontcs", "'HitEffect' must be")]
    [InlineData("monsterecontcs", "7, 3]", "8, 3]", "monsterecontcs", "There is no entity 8")]
    [InlineData("monsterecontcs", "1, 7, 3]", "0, 7, 3]", "monsterecontcs", "It needs a 'model'")]
    [InlineData("charactorbaseinfoecont", "1, 7,", "0, 7,", "charactorbaseinfoecont", "It needs a 'model'")]
    [InlineData("charactorbaseinfoecont", "[12]", "[12,0]", "charactorbaseinfoecont", "There is no skill 0")]
    [InlineData("morphskillecont", "[11]", "[11,0]", "morphskillecont", "There is no skill 0")]
    [InlineData("entityidecont", "[1, 7]", "[1, 8]", "entityidecont", "There is no entity 8")]
    public void Rows_that_would_break_a_fight_are_reported_with_their_line(
        string table, string text, string mistake, string blamedTable, string expected)
    {
        // Together these rows are consistent: skill 11 has no cd and comes last in autofightecont,
        // skill 12 is the extra skill, and castDist 2 lies below the 12 of constant 50956. Columns
        // leave out the id, which is added below. Rows may be shorter than the header, as those of
        // skillsumecontcs lack both dash values.
        Dictionary<string, (string Columns, string Rows)> tables = new()
        {
            ["skilleffectecontcs"] = ("catchType minDis maxDis width offset targetCamp atkTimes hurtDT chance",
                """[21, 2, -3, 3, 90, "[0,0,0]", 2, 1, "[0]", 20000]"""),
            ["skillsumecontcs"] = ("type cd castDist needTarget dashspeed dashdist", "[11, 1, 0, 2, 1],\n[12, 1, 5, 0, 1]"),
            ["autofightecont"] = ("skillIndex", """[1, "[[12],[11]]"]"""),
            ["charactorbaseinfoecont"] = ("model entityID extraSkill", """[1, 1, 7, "[12]"]"""),
            ["morphskillecont"] = ("skill", """[1, "[11]"]"""),
            ["monsterecontcs"] = ("model entityID HitEffect", "[1, 1, 7, 3]"),
            ["entityidecont"] = ("entityId", "[1, 7]"),
            ["constecont"] = ("content", """[50956, "12"]"""),
        };
        workspace.Write("wolf.entity", Wolf);
        // Also overwrites the two tables of bare ids from the constructor.
        foreach (var (name, (columns, rows)) in tables)
        {
            var header = string.Join(',', $"id {columns}".Split(' ').Select(static column => $"\"{column}\""));
            // The fragment is replaced only in the chosen table, since others can contain the same
            // text: "[12]" occurs in autofightecont and charactorbaseinfoecont.
            var body = name == table ? rows.Replace(text, mistake) : rows;
            workspace.Write($"exlfile/{name}.table.json", $"[[{header}],\n{body}]");
        }
        // Compares only the first problem, so a broken row may cause further ones.
        Assert.StartsWith($"exlfile/{blamedTable}.table.json:2:1: {expected}", workspace.Pack().Problems[0].ToString());
    }
}
