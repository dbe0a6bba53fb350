/*
 * Checks how buffs on an actor are recorded, announced and shown as effects. The constructor loads
 * small buff and effect tables and then listens to the three buff notices, which Record turns into
 * lines of text. The tests add, update and remove buffs as the server would, and compare those
 * lines, the records on the actor and the effects being played.
 */
using CusProtobuf;
using Vorn.Core;

namespace Vorn.Game.Tests;

public sealed class BuffTests : IDisposable
{
    /// <summary>The first two buffs have effects: an endless one, and one of half a second.</summary>
    const int Aura = 1, Flash = 2, Hidden = 6, Unknown = 7;

    readonly HitStage stage = new();
    readonly List<string> notices = [];

    public BuffTests()
    {
        var (buffs, effects) = (new BuffEContCS_Assemble(), new SceneFxECont_Assemble());
        for (uint id = 1; id <= Hidden; id++)
        {
            // The rows cover ids 1 to 6, so 7 stays unknown, and 6 alone is not to be shown. Each
            // row names an effect of its own id, but just 1 and 2 have effect rows, so the others
            // show nothing.
            buffs.buffEContCSList.Add(new() { id = id, lastFx = id, isShow = id < Hidden ? 1u : 0 });
        }
        effects.sceneFxEContList.Add(new() { id = Aura, name = "spark" });
        effects.sceneFxEContList.Add(new() { id = Flash, name = "spark", duration = 0.5f });
        // Both effect rows use this one asset, so a single count of it covers either buff.
        stage.Content.InstallEffect("spark");
        stage.Content.LoadTables(BuffTable.LoadData, buffs);
        stage.Content.LoadTables(SceneFxTable.LoadData, effects);
        foreach (var notice in new[] { ENotificationInfo.AddBuff, ENotificationInfo.UpdateBuff, ENotificationInfo.RemoveBuff })
        {
            NotificationManager.Instance.AddMessage(notice, Record);
        }
    }

    Actor Player => stage.Player;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Only_the_local_players_visible_buffs_are_announced()
    {
        stage.Monster.AddBuff(Entries(1));
        Player.AddBuff(Entries(1, 2, 3, 4, 5, Hidden, Unknown));
        // With nothing visible among the changes, no notice is sent at all, not even an empty one.
        Player.UpdateBuff(Entries(Hidden, Unknown));
        Player.UpdateBuff(Entries(4));
        // The notice keeps the order of the request and leaves out the hidden buff and 99, which
        // was never added. Removing 3 again sends nothing.
        Player.RemoveBuff([3, Hidden, 99, 1]);
        Player.RemoveBuff([3]);

        Assert.Equal(["AddBuff 1 2 3 4 5", "UpdateBuff 4", "RemoveBuff 3 1"], notices);
        // A buff without a row is still recorded and stays until removed. Its error is logged
        // once, although it was both added and updated.
        Assert.Equal([2, 4, 5, Unknown], StaticModuleFunc.GetBuffInfoOnPlayer()!.Select(buff => buff.buffId));
        Assert.Equal([$"*******找不到buff配置：{Unknown}"], stage.Content.Stage.Errors);
    }

    [Fact]
    public void Absent_fields_keep_their_values_until_the_record_is_reused()
    {
        Player.AddBuff([new PBuffInfo { buffId = 3, endTime = 5000, sourceUid = 9, stackNum = 1 }]);
        // The second message carries just the stack number, so the end time of 5000 and the source
        // 9 must survive the merge.
        Player.AddBuff([new PBuffInfo { buffId = 3, stackNum = 2 }]);
        var record = Assert.Single(Player.buffOnActor!.GetAllBuffOnActor());
        Assert.Equal((5000, 9, 2), (record.buffEndTime, record.sourceUID, record.stackNum));

        Player.RemoveBuff([3]);
        stage.Monster.UpdateBuff(Entries(4));

        // The record freed by the player is handed to the monster, so its old fields have to be
        // cleared first. An update for a buff that the actor lacks also creates a record.
        Assert.Same(record, Assert.Single(stage.Monster.buffOnActor!.GetAllBuffOnActor()));
        Assert.Equal((4, 0, 0, 0), (record.buffId, record.buffEndTime, record.sourceUID, record.stackNum));
    }

    [Theory]
    [InlineData(Aura, "add add", 1, 1)]
    [InlineData(Flash, "add", 1, 1)]
    [InlineData(Aura, "update", 0, 0)]
    [InlineData(Aura, "add remove", 0, 0)]
    [InlineData(Aura, "add play", 0, 0)]
    [InlineData(Flash, "play", 1, 0)]
    [InlineData(Flash, "play add", 1, 0)]
    [InlineData(Flash, "play remove", 0, 0)]
    [InlineData(Aura, "update rebuild", 1, 1)]
    [InlineData(Aura, "add rebuild", 1, 1)]
    [InlineData(Aura, "add destroy", 0, 0)]
    [InlineData(Aura, "add reenter", 1, 1)]
    [InlineData(Aura, "add reenter-without", 0, 0)]
    public void Buff_shows_at_most_one_effect(int buff, string steps, int atOnce, int later)
    {
        foreach (var step in steps.Split(' '))
        {
            if (step == "add") Player.AddBuff(Entries(buff));
            if (step == "update") Player.UpdateBuff(Entries(buff));
            if (step == "remove") Player.RemoveBuff([buff]);
            if (step == "play") Player.PlayBuffFx(buff);
            if (step == "destroy") Player.buffOnActor!.Destroy();
            if (step == "rebuild") RebuildModel();
            if (step == "reenter") ReenterMap(Entries(buff));
            if (step == "reenter-without") ReenterMap([]);
            // Each step takes 0.1 s, so after at most two of them the half-second effect is still
            // playing. The extra second below outlasts it but not the endless one.
            stage.Step(0.1f);
        }

        Assert.Equal(atOnce, EffectContent.Playing("spark").Count);
        stage.Step(1);
        Assert.Equal(later, EffectContent.Playing("spark").Count);
    }

    static List<PBuffInfo> Entries(params int[] ids) => [.. ids.Select(id => new PBuffInfo { buffId = id })];

    void RebuildModel()
    {
        Player.ActStateControl!.EndState();
        MotionContent.GiveModel(Player);
        // The new model has no effects yet, so the recorded buffs are shown again. This is why
        // "update rebuild" ends with an effect while "update" alone has none.
        Player.buffOnActor!.ShowBuffOnEntityCreate();
    }

    void ReenterMap(List<PBuffInfo> buffs)
    {
        // The player's own uid makes this a return of the same actor. The buffs in the message
        // replace those held, and an empty list ends the effect.
        var role = new PActor { uid = Player.GUID, pos = new(), dir = new(), buffInfo = new() };
        role.buffInfo.buffs.AddRange(buffs);
        ServerActors.EnterPlayer(role);
    }

    void Record(int notice, object? content)
    {
        var changes = (BuffChanges)content!;
        // The count says how many entries belong to this notice. The ids are turned into text at
        // once, because the records may be reused later.
        var ids = changes.changes.Take(changes.count).Select(buff => buff.buffId);
        notices.Add($"{(ENotificationInfo)notice} {string.Join(' ', ids)}");
    }
}
