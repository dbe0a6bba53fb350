using CusProtobuf;
using Vorn.Core;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class BossBarTests
{
    /// <param name="front">The red component, which tells the line colours apart.</param>
    [Theory]
    [InlineData(1000, 1000, 3, 1, 0.725f, 0.596f)]
    [InlineData(333, 1000, 2, 0, 0f, 0.859f)]
    [InlineData(100, 1000, 1, 100, 0.859f, 0.0353f)]
    [InlineData(2, 2, 1, 0, 0.859f, 0.0353f)]
    public void Health_is_split_into_coloured_lines(ulong hp, ulong maxHp, int left, ulong lineHp, float front, float back)
    {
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
        spawns.bossSpawnEContCSList.Add(
            new BossSpawnEContCS { id = 7, monsterTypeID = 7, snatchType = snatchType, optionType = optionType, angPoint = 30 });
        stage.Load(SnatchTable.LoadData, spawns);
        var boss = stage.AddMonster(1);
        (boss.ActData.BossId, boss.ActData.NickName, LevelManager.Instance.DupGroup) = (7, "Lion", 1401);

        Assert.Equal((anger, name), (BossCaptions.Anger(boss.ActData), BossCaptions.Name(boss, 0)));
    }
}
