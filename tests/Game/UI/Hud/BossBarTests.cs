/*
 * Checks how a boss's health is split into coloured lines, how its points are captioned, and how
 * the bar on screen switches between a guild boss and an ordinary one. The first two tests call
 * the calculations directly, while the last drives a real panel through Show and Update.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class BossBarTests
{
    /// <param name="front">The red component, which distinguishes the line colours.</param>
    [Theory]
    [InlineData(1000, 1000, 3, 1, 0.725f, 0.596f)]
    [InlineData(333, 1000, 2, 0, 0f, 0.859f)]
    [InlineData(100, 1000, 1, 100, 0.859f, 0.0353f)]
    [InlineData(2, 2, 1, 0, 0.859f, 0.0353f)]
    public void Health_is_split_into_coloured_lines(ulong hp, ulong maxHp, int left, ulong lineHp, float front, float back)
    {
        // A line holds 1000 / 3 = 333 in whole numbers. Full health leaves a remainder of 1 with
        // three lines left, and 333 leaves 0 with two. A maximum of 2 is too small for three lines
        // and must give one line with 0.
        var health = new BossHealth(hp, maxHp, lineCount: 3);

        Assert.Equal((left, lineHp, front, back), (health.LinesLeft, health.LineHp, health.Front.Main.R, health.Back.R));
    }

    [Theory]
    [InlineData(3, 0, ":30", "Lion（:30）")]
    [InlineData(9, 5, "", "Lion（:30）")]
    [InlineData(15, 1, ":30", "Lion")]
    public void Points_show_either_in_the_name_or_in_the_anger_line(uint snatchType, uint optionType, string anger, string name)
    {
        using var stage = new ActorStage();
        var spawns = new BossSpawnEContCS_Assemble();
        // The row is found through BossId 7. Type 3 shows the points in both captions, 9 only in
        // the name and 15 only in the anger line.
        spawns.bossSpawnEContCSList.Add(
            new BossSpawnEContCS { id = 7, monsterTypeID = 7, snatchType = snatchType, optionType = optionType, angPoint = 30 });
        stage.Load(SnatchTable.LoadData, spawns);
        var boss = stage.AddMonster(1);
        boss.ActData.BossId = 7;
        boss.ActData.NickName = "Lion";
        LevelManager.Instance.DupGroup = 1401;

        Assert.Equal((anger, name), (BossCaptions.Anger(boss.ActData), BossCaptions.Name(boss, 0)));
    }

    [Fact]
    public void Guild_boss_shows_its_total_health_and_guild_level_and_the_next_boss_shows_lines_again()
    {
        using var panels = new PanelStage();
        string[] images = ["targethp", "targethp_totalnum"], texts = ["hptext", "hptext_totalnum", "targetlvl"];
        panels.Install("targetblood",
        [
            .. images.Select(static id => PanelStage.Element("image_1", id, PanelStage.Image)),
            .. texts.Select(static id => PanelStage.Element("text_1", id, PanelStage.Text)),
        ]);
        ActorManager.Instance.OnEnter();
        var boss = ActorManager.Instance.CreateMonster(1, null, Vector3.One, 0);
        boss.ActData.SetFighterProp(new PFighterProp { hpmax = 800, hp = 800 });
        boss.ActData.Level = 9;
        LevelManager.Instance.DupGroup = 5001;
        var bar = new BossBloodComp();
        bar.Show(boss);
        // The panel loads over several frames, so it can be looked up only after these steps.
        panels.Stage.Step(0.1, frames: 20);
        var panel = UICompInstanceManager.Instance.GetUsingUIPanel("targetblood")!;
        // The last field is the guild level, still 0 here, and not the boss's own level 9.
        Assert.Equal("targethp_totalnum: |800 / 800|0", Describe());

        boss.ActData.HP = 200;
        boss.ActData.GuildBossLvl = 4;
        bar.Update();
        Assert.Equal("targethp_totalnum: |200 / 800|4", Describe());
        // 200 of 800 fills a quarter of the image.
        Assert.Equal(0.25f, panel.GetElement("targethp_totalnum")!.Object.Get<Image>()!.FillAmount);

        LevelManager.Instance.DupGroup = 0;
        bar.Show(boss);
        Assert.Equal("targethp: X1||9", Describe());

        // Fails unless exactly one of the two health images is visible. The texts follow in fixed
        // order, so one left over from the other mode would show up as well.
        string Describe() => $"{Assert.Single(images, id => panel.GetElement(id)!.IsElemShowing)}: "
            + string.Join('|', texts.Select(id => panel.GetTextViewByID(id)!.GetTextContent()));
    }
}
