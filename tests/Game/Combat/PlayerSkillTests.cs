/*
 * Drives the SkillsOnPlayerManager singleton and separate SkillCost objects over an actor stage
 * loaded with small hand-written tables. The constructor loads those tables and then sets the role
 * type, which selects the row of AI skills, so both are in place before a test body runs. Tests of
 * the singleton change shared state through its setters and read it back through its properties;
 * the cooldown tests create their own SkillCost and move time by stepping the stage. Disposing the
 * stage ends each test.
 */
using CusProtobuf;
using Vorn.Core;

namespace Vorn.Game.Tests;

/// <summary>The player's skill lists and cooldowns.</summary>
public sealed class PlayerSkillTests : IDisposable
{
    const int Job = 1, MorphEntity = 50, Whirl = 20, Heal = 30;

    readonly ActorStage stage = new();

    public PlayerSkillTests()
    {
        var skills = new SkillSumEContCS_Assemble
        {
            skillSumEContCSList = { new() { id = Whirl, cd = 4 }, new() { id = Heal, cd = 8 } },
        };
        // A row lists slots in order of priority, and a slot lists its candidate skills, best
        // first, joined by underscores. An empty slot adds nothing.
        var slots = new AutoFightECont_Assemble
        {
            autoFightEContList =
            {
                new() { id = Job, skillIndex = "[[31_30],[],[40],[21_20],[10]]" },
                new() { id = MorphEntity, skillIndex = "[[52_51],[],[53]]" },
            },
        };
        stage.Load(SkillTable.LoadData, new SkillEffectEContCS_Assemble(), skills, slots);
        UserDataManager.Instance.roleType = Job;
    }

    static SkillsOnPlayerManager Skills => SkillsOnPlayerManager.Instance;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Priority_list_takes_the_first_unlocked_skill_of_each_slot_also_after_signing_out()
    {
        // Slot by slot: 31 is locked, so 30 is taken; the empty slot and the locked 40 drop out;
        // 21 comes before 20; then 10.
        Skills.UpdateUnlockSkills([10, 20, 21, 30]);
        Assert.Equal([30, 21, 10], Skills.AiCanUsedSkillsUnlocked);
        Skills.Destroy();
        Skills.UpdateUnlockSkills([10, 40]);
        Assert.Equal([40, 10], Skills.AiCanUsedSkillsUnlocked);

        // Role type 9 has no row, so the list becomes empty instead of keeping the previous role's
        // skills, and a log line names the role.
        UserDataManager.Instance.roleType = 9;
        Skills.UpdateUnlockSkills([10]);
        Assert.Empty(Skills.AiCanUsedSkillsUnlocked);
        Assert.Contains(stage.Game.Lines, static line => line.Text == "职业：9的ai可释放技能未配置");
    }

    [Fact]
    public void Morph_has_its_own_panel_and_priority_list()
    {
        var rows = new MorphSkillECont_Assemble
        {
            morphSkillEContList = { new() { id = 1, skill = "[1,2,3,4,5,6,7]" }, new() { id = 2, skill = "[51]" } },
        };
        stage.Load(MorphTable.LoadData, new MorphECont_Assemble(), rows);
        var player = stage.AddPlayer();
        Skills.SetSingleSkillID(1, Whirl);
        // Index 6 lies just past the six slots: Heal never shows up below, and setting and reading
        // that index together record exactly one error.
        Skills.SetSingleSkillID(6, Heal);
        player.transTask = new TransformTask { state = TransformTask.ETransTaskState.TransFinish };
        player.transTask.SetTargetID(MorphEntity);

        // The panel has six places: the seventh skill of morph 1 is cut off, and the single skill
        // of morph 2 is padded with zeros.
        Assert.Equal([1, 2, 3, 4, 5, 6], PanelOfMorph(1));
        Assert.Equal([51, 0, 0, 0, 0, 0], PanelOfMorph(2));
        // No unlocked skills were given in this test, yet the first skill of each filled slot is
        // listed.
        Assert.Equal([52, 53], Skills.AiCanUsedSkillsUnlocked);

        // Once the transformation is no longer finished, lookups by index return the player's own
        // skills again, with -1 for an empty slot.
        player.transTask.state = TransformTask.ETransTaskState.Wait;
        Assert.Equal([-1, Whirl, -1, -1, -1, -1, -1], Enumerable.Range(0, 7).Select(Skills.GetSkillIDByIndex));
        Assert.Equal(["6越界"], stage.Game.Errors);

        int[] PanelOfMorph(int morph)
        {
            player.ActData.ChModel = morph;
            Skills.UpdateSkillsInTransState();
            return Skills.AllManualSkillIDS;
        }
    }

    /// <summary>
    /// From [1, 2], a mere reordering changes nothing; [3, 2, 3] drops 1, keeps 2 in place and
    /// appends 3 once; a pure removal also counts as a change.
    /// </summary>
    [Theory]
    [InlineData(new[] { 2, 1 }, new[] { 1, 2 }, false)]
    [InlineData(new[] { 3, 2, 3 }, new[] { 2, 3 }, true)]
    [InlineData(new[] { 1 }, new[] { 1 }, true)]
    public void Companion_list_keeps_its_order_and_is_dirty_only_after_a_change(int[] given, int[] expected, bool isDirty)
    {
        Skills.SetFollowerSkillIDS([1, 2]);
        // Cleared by hand so that only the second call can set the flag.
        Skills.isFollowerDataDirty = false;
        Skills.SetFollowerSkillIDS(given);
        Assert.Equal(expected, Skills.SkillOnFollowers);
        Assert.Equal(isDirty, Skills.isFollowerDataDirty);
    }

    [Fact]
    public void Server_cooldowns_are_kept_until_the_player_has_an_agent()
    {
        // Without a player the cooldowns are not kept at all, so there is nothing to read.
        Skills.SetCDFromSrv([new() { skillId = Whirl, cdTime = 1 }]);
        Assert.Null(Skills.GetCDFromSrv());
        var player = stage.AddPlayer();
        Skills.SetCDFromSrv([new() { skillId = Whirl, cdTime = 2 }]);
        Skills.SetCDFromSrv([new() { skillId = Heal, cdTime = 3 }]);
        // While the player lacks an agent, a newer list replaces the waiting one, but an empty
        // list leaves it alone: Heal with 3 remains.
        Skills.SetCDFromSrv([]);
        Assert.Equal([new(Heal, 3)], Skills.GetCDFromSrv()!);

        player.aiAgent = new PlayerAIAgent(player);
        Skills.SetCDFromSrv([new() { skillId = Whirl, cdTime = 4 }, new() { skillId = Heal, cdTime = 5 }]);
        Assert.Equal([new(Heal, 5), new(Whirl, 4)], Skills.GetCDFromSrv()!);

        // The next role has cooldowns of its own.
        Skills.Reset();
        Assert.Null(Skills.GetCDFromSrv());
    }

    /// <summary>
    /// Whirl's cooldown is 4 s and the margin 0.1 s: 2500 ms ahead leaves 2.4, 100 ms leaves
    /// nothing, 60000 ms is capped at 4, and a stamp far in the past gives 0.
    /// </summary>
    [Theory]
    [InlineData(long.MinValue, 0)]
    [InlineData(100, 0)]
    [InlineData(2500, 2.4)]
    [InlineData(60000, 4)]
    public void Server_time_stamp_sets_the_remaining_time_less_the_margin(long millisecondsAhead, float expected)
    {
        var cost = new SkillCost();
        cost.Init([Whirl]);
        cost.CostSkill(Whirl);
        cost.SetSkillCDFromSrv(Whirl, TimeManager.Instance.NowTime + millisecondsAhead);
        Assert.Equal(expected, cost.GetRemainCD(Whirl), 0.001);
        // Ten frames of 0.1 s take one second off, and the remainder stops at zero.
        stage.Game.Step(0.1, frames: 10);
        Assert.Equal(Math.Max(expected - 1, 0), cost.GetRemainCD(Whirl), 0.001);
    }

    [Fact]
    public void Cooldowns_survive_a_new_list_of_ids_but_not_a_reset()
    {
        var cost = new SkillCost();
        cost.Init([Whirl]);
        cost.CostSkill(Whirl);
        cost.UseRushSkill();
        // Heal is not in the list given to Init, so it has no maximum (-1) and does not count as
        // ready.
        Assert.Equal((-1, false), (cost.GetMaxCD(Heal), cost.IsCDEnougth(Heal)));
        // The new list adds Heal as ready while Whirl keeps cooling down. ClearCD then frees the
        // skills but not the rush; only UpdateData frees all three.
        cost.UpdateSkillsID([Heal, Whirl]);
        Assert.Equal((true, false, false), Ready());
        cost.ClearCD();
        Assert.Equal((true, true, false), Ready());
        cost.CostSkill(Heal);
        cost.UpdateData([Heal, Whirl]);
        Assert.Equal((true, true, true), Ready());

        (bool, bool, bool) Ready() => (cost.IsCDEnougth(Heal), cost.IsCDEnougth(Whirl), cost.CanUseRushSkill());
    }
}
