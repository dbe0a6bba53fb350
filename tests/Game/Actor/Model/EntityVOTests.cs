/*
 * Checks that entity descriptions compare by content, down to the innermost lists, and that their
 * cache keeps the first entry of a path. The comparison test reads one JSON text twice, once with
 * a small replacement, and expects the two results to be equal or not.
 */
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.Game.Tests;

public sealed class EntityVOTests
{
    /// <summary>
    /// Fills one branch down to the deepest lists, so that a replacement can reach each level.
    /// </summary>
    const string Json = """
        {
          "entityID": 1, "boneName": "person", "partNames": [],
          "previewCamArray": [{ "offsetPos": [0, 1, 2], "dir": [0, 180, 0], "camFOV": 30 }],
          "groupsInStateArray": [{ "groupType": 5, "groupInGroupsArray": [{ "groupID": 1001, "motionInGroupList": [{
            "logicPair": [{ "condition": { "conditionType": 1, "parm": [0.2, 0.3] }, "cause": { "toPlaySkillID": 1 } }],
            "currentMotionData": { "aniName": "cut" },
            "rangevoList": [{ "skillRangeVOID": 100101 }],
            "artEffectVOList": [{ "offsetRot": [0, 90, 0] }],
            "audioVOList": [],
            "camShakeVOList": [{ "yCurve": [[0, 0.1], [0.4, 0]] }]
          }] }] }]
        }
        """;

    /// <summary>
    /// A missing list equals an empty one, and a tiny difference in a position is tolerated. Letter
    /// case, the order of numbers and an additional empty element do count.
    /// </summary>
    [Theory]
    [InlineData("\"partNames\": [],", "", true)]
    [InlineData("\"audioVOList\": [],", "", true)]
    [InlineData("[0, 1, 2]", "[0, 1, 2.000001]", true)]
    [InlineData("\"camFOV\": 30", "\"camFOV\": 31", false)]
    [InlineData("person", "Person", false)]
    [InlineData("\"partNames\": []", "\"partNames\": [\"a0\"]", false)]
    [InlineData("[0.2, 0.3]", "[0.3, 0.2]", false)]
    [InlineData("\"toPlaySkillID\": 1", "\"toPlaySkillID\": 2", false)]
    [InlineData("cut", "chop", false)]
    [InlineData("100101", "100102", false)]
    [InlineData("[0, 90, 0]", "[0, 91, 0]", false)]
    [InlineData("\"audioVOList\": []", "\"audioVOList\": [{}]", false)]
    [InlineData("[0.4, 0]", "[0.5, 0]", false)]
    public void Descriptions_compare_by_value_at_every_depth(string text, string replacement, bool equal)
    {
        // Without this check a mistyped text would replace nothing, and the cases that expect
        // equality would pass without testing anything.
        Assert.Contains(text, Json);
        Assert.Equal(equal, Records.Read<EntityVO>(Json)!.Equals(Records.Read<EntityVO>(Json.Replace(text, replacement))));
    }

    [Fact]
    public void Cache_keeps_the_first_description_of_a_path_until_Init()
    {
        // Provides the running game for the cache and is disposed at the end of the test.
        using var stage = new GameStage();
        var first = new EntityVO();
        EntityVODic.AddToDic("a", first);
        // The second description for "a" is ignored, not stored over the first.
        EntityVODic.AddToDic("a", new EntityVO());
        Assert.Same(first, EntityVODic.TryGetFromDic("a"));
        EntityVODic.Init();
        Assert.Null(EntityVODic.TryGetFromDic("a"));
    }
}
