/*
 * Tests how server messages and configuration tables turn into actor data, and which notifications
 * each change posts. The Apply helpers feed one message section to an actor with GUID 7 and return
 * the notifications posted meanwhile as text, in order, so a test checks sequence and arguments
 * together. Rules that apply to the local player alone are tested on the data of
 * stage.AddPlayer(). Tables, constants and script texts are replaced by small fakes, which a test
 * must install before it creates or changes the data that reads them.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Net;

namespace Vorn.Game.Tests;

public sealed class ActorDataTests : IDisposable
{
    readonly ActorStage stage = new();
    readonly ActorData data = new() { GUID = 7 };

    /// <summary>
    /// The fake item table names ids 1 to 99 after themselves, so a head with id 1 is called "1".
    /// Other ids have no entry.
    /// </summary>
    public ActorDataTests() => Shared.Of<ScriptTables>().Item = static (_, id) => id is > 0 and < 100 ? $"{id}" : null;

    public void Dispose() => stage.Dispose();

    string[] Apply(PPlayerProp prop) => stage.Posts(() => data.SetPlayerProp(prop));

    string[] Apply(PFighterProp prop) => stage.Posts(() => data.SetFighterProp(prop));

    [Fact]
    public void Full_set_reposts_companions_and_a_partial_set_posts_only_changes()
    {
        var set = new PActorPropSet { fighterProp = new() { mountId = 0, escortId = 3, intrusionState = 1 } };
        data.SetActorProp(set);

        // Applying the same values again through SetActorPropValue posts only the intrusion state.
        // SetActorProp below also reposts the mount and the escort, although nothing changed.
        Assert.Equal(["IntrusionStateChange 7"], stage.Posts(() => data.SetActorPropValue(set)));
        Assert.Equal(["MountStateChange 7", "EscortUpdate 7", "IntrusionStateChange 7"],
            stage.Posts(() => data.SetActorProp(set)));
        // Companion ids that the full set does not mention read -10, whereas mountId = 0 and
        // escortId = 3 were given explicitly.
        Assert.All([data.FollowerID, data.wingID, data.FantasyId, data.BabyId, data.PetEntityID2], id => Assert.Equal(-10, id));
        Assert.False(data.IsDizzy);
        // A null set must leave the data alone: the escort is still 3.
        data.SetActorProp(null);
        Assert.Equal((3, 0), (data.EscortID, new FollowerData(8, null).EscortID));
    }

    [Fact]
    public void Fighter_section_posts_in_order_and_keeps_absent_members()
    {
        // The order is that of the setter, not of the initializer: the light comes before the
        // follower, although hpmax stands first and posts nothing.
        Assert.Equal(
            ["FowingLightChange 7", "FollowerStateChange 7", "DizzyChange 7", "MorphChangeModel 0", "UpdateIfShowAssist 9"],
            Apply(new PFighterProp { hpmax = 9, fowingLightId = 4, followerId = 2, dizzy = 0, morph = 0, assistPlayerId = 9 }));
        // The light id of -1 stands for "not sent". The light stays 4 and the maximum stays 9,
        // while the hp that was sent is taken over without a post.
        Assert.Empty(Apply(new PFighterProp { hp = 5, fowingLightId = -1 }));

        Assert.Equal((5ul, 9ul, 4, 0), (data.HP, data.MaxHP, data.FowingLightId, data.campID));
        // A dizzy value of 0 switches the state on. It is not the "off" value, which is why the -1
        // below posts a change again.
        Assert.True(data.IsDizzy && data.GetIsHitState && data.lastHitTime > 0);
        Assert.Equal(["DizzyChange 7"], Apply(new PFighterProp { dizzy = -1 }));
    }

    [Fact]
    public void Speeds_are_checked()
    {
        var own = stage.AddPlayer().ActData;
        own.AttackSpeed = 20000;
        data.AttackSpeed = 40000;
        data.MoveSpeed = 5;
        Apply(new PFighterProp { movespeed = float.NaN });

        // The local player's 20000 is cut to the maximum of 15000 and logged. The other actor's
        // 40000 yields a scale of 2 without an error, and NaN leaves the move speed at 5.
        Assert.Equal((15000, 2, 5), (own.AttackSpeed, data.AttackSpeedScale, data.MoveSpeed));
        Assert.Collection(stage.Game.Errors,
            line => Assert.StartsWith("攻速赋值异常,value = 20000, max = 15000, min = 5000, attackSpeed = 15000", line),
            line => Assert.Equal("Ignored the speed NaN of actor 7.", line));
    }

    [Fact]
    public void Player_section_follows_its_special_rules()
    {
        stage.Load(PKRuleTable.LoadData,
            new PkRuleECont_Assemble { pkRuleEContList = { new() { id = 1, gap1 = 100, gap2 = 200, redname = 1 } } });

        // A pkValue of 150 lies between gap1 and gap2 and so selects redname 1. The honor text is
        // ignored without an honor id, the free VIP level is ignored for an actor other than the
        // player, and a shield of -1 overrides the 4 shield times.
        Assert.Empty(Apply(new PPlayerProp { pkValue = 150, honorText = "x", freeVipLevel = 3, shield = -1, shieldtimes = 4 }));
        Assert.Equal((1, null, 0, -1), (data.showRedname, data.honorText, data.vipLevel, data.shieldTimes));
        Assert.Equal(
            ["RedNameStateChange 7", "HonorChange 7", "PetStateChange 7", "PetStateChange2 7", "GuardChange"],
            Apply(new PPlayerProp { pkValue = 0, honorId = 2, Guardian = 12, Guardian2 = 500, shield = 0, guard = 1 }));
        // Guardian 12 has an entry in the fake item table. Guardian2 500 has none and becomes -1.
        Assert.Equal(("", 12, -1), (data.honorText, data.PetEntityID, data.PetEntityID2));

        var own = stage.AddPlayer().ActData;
        // The lower level comes second and must not replace the higher one.
        foreach (var level in new[] { 3, 2 }) own.SetPlayerProp(new PPlayerProp { freeVipLevel = level });
        Assert.Equal(3, own.vipLevel);
    }

    /// <summary>
    /// Career 2 selects the second entry of the constant [5,6], so row 6 and its text 60 form the
    /// title. Careers 3 and 0 have no entry and show the bare name. A text without %s is used as it
    /// is, and its brace must not be read as a format item.
    /// </summary>
    [Theory]
    [InlineData(2, "Ann's husband", "%s's husband")]
    [InlineData(2, "{ broken", "{ broken")]
    [InlineData(3, "Ann", "%s's husband")]
    [InlineData(0, "Ann", "%s's husband")]
    public void Partner_title_depends_on_the_career(int career, string expected, string text)
    {
        Shared.Of<ScriptTables>().Text = (_, id) => id == 60 ? text : "";
        stage.SetConstants((42203, "[5,6]"));
        stage.Load(MarryNickTable.LoadData,
            new NickNameECont_Assemble { nickNameEContList = { new() { id = 6, nickName = 60 } } });

        Assert.Equal(["MarryStateChange 7"], Apply(new PPlayerProp { roleType = career, isMarry = 1, nickName = "Ann" }));
        Assert.Equal(expected, data.partnerName);
    }

    [Fact]
    public void Look_is_applied_whole_and_a_new_career_discards_it()
    {
        Assert.Equal(["HeadOrBodyOrWeaponStateChange 7", "WingStateChange 7"],
            Apply(new PPlayerProp { roleType = 1, avatar = new() { head = 1, cloth = 2, mainHand = 3, wing = 4 } }));
        Assert.Equal(("1", "2", "3"), (data.headName, data.bodyName, data.mainHandName));

        // An avatar is a complete look: parts it leaves out are taken off, unlike absent members
        // of the other sections.
        Apply(new PPlayerProp { avatar = new() { cloth = 2 } });
        Assert.Equal((null, "2", null, 0), (data.headName, data.bodyName, data.mainHandName, data.wingID));
        // The new career clears the old clothes but posts only the type change, not a change of
        // parts as well.
        Assert.Equal(["TypeIDChange 7"], Apply(new PPlayerProp { roleType = 2 }));
        Assert.Equal((0, null), (data.bodyID, data.bodyName));
    }

    [Fact]
    public void Own_morph_holds_back_only_the_own_change_of_clothes()
    {
        var own = stage.AddPlayer().ActData;
        var robe = new PAvatar { cloth = 2 };
        // The robe brings no wing. Starting from 0 keeps a wing notification out of the result, so
        // the empty list is about the clothes alone.
        own.wingID = 0;
        GameSetting.SetMorph(1);

        Assert.Empty(stage.Posts(() => own.SetAvatar(robe, false)));
        Assert.Equal(["HeadOrBodyOrWeaponStateChange 7"], stage.Posts(() => data.SetAvatar(robe, false)));
    }

    [Fact]
    public void Owner_lists_survive_the_recycling_of_their_message()
    {
        var set = new PActorPropSet { itemProp = new() { dropOwners = { 1 } }, collectProp = new() { collectOwners = { 2 } } };
        data.SetActorProp(set);
        // Recycling makes the message available for reuse. The data must hold its own copies of
        // the owner lists, or they could change along with the message.
        PActorPropSetDealer.OnRecycle(set);

        Assert.Equal([1, 2], [.. data.OwnerUidList!, .. data.collectOwners!]);
    }

    [Fact]
    public void Monster_takes_its_values_from_the_tables_and_a_morph_replaces_its_metrics()
    {
        LoadMonsters(new MonsterEContCS { id = 5, entityID = 50, model = 1, level = 8, type = 3 });
        stage.Load(EntityTable.LoadData,
            new EntityIdECont_Assemble { entityIdEContList = { new() { id = 9, modelInfoId = 2 } } });
        stage.Load(MorphTable.LoadData,
            new MorphECont_Assemble { morphEContList = { new() { id = 4, name = "", entityID = 9 } } },
            new MorphSkillECont_Assemble());
        var boss = new OnLineMonsterData(1, new PActorPropSet { monsterProp = new() { monsterId = 5, level = 30 } });

        // The table's level 8 wins over the level 30 in the message.
        Assert.Equal((50u, 8, true, false), (boss.EntityID, boss.Level, boss.IsBoss(), boss.NeedShowNameHud()));
        // The table stores whole numbers: speed 350 becomes 3.5, flyrate 25 becomes 2.5 and
        // shakerate 40 becomes 0.4.
        Assert.Equal((3.5f, 2.5f, 0.4f), (boss.BaseMoveSpeed, boss.DieFlyDis, boss.HitShakeDis));
        Assert.Equal(["MorphStateChange 1"], stage.Posts(() => boss.ChModel = 4));
        // Morph 4 leads to entity 9, which leads to model row 2 with its height of 6. Clearing the
        // morph returns to the monster's own row 1 with height 2.
        Assert.Equal(6, boss.Height);
        boss.ChModel = 0;
        Assert.Equal(2, boss.Height);

        var arrival = new OnLineMonsterData(2, new PActorPropSet
        {
            monsterProp = new() { monsterId = 5 },
            fighterProp = new() { morph = 4, fowingLightId = 3 },
        });
        // A morph that is already active on arrival must still leave the monster's own metrics to
        // return to, and must not swallow the light sent in the same section.
        Assert.Equal((6, 3), (arrival.Height, arrival.FowingLightId));
        arrival.ChModel = 0;
        Assert.Equal((2, 3), (arrival.Height, arrival.FowingLightId));
    }

    /// <summary>
    /// The first number selects the addition: 2 adds the anger value of 30, 1 adds the camp. The
    /// next numbers are text ids, one per name type. For "[1,1,2]", type 1 uses "{0}/{1}" and type
    /// 2 uses "{0}/{1}/{2}" with an empty first part. "[1,1]" has no text for type 2, so the plain
    /// name remains.
    /// </summary>
    [Theory]
    [InlineData("", 1, "Lion")]
    [InlineData("[2,1]", 1, "Lion/30")]
    [InlineData("[1,1,2]", 1, "Lion/wild")]
    [InlineData("[1,1,2]", 2, "/Lion/wild")]
    [InlineData("[1,1]", 2, "Lion")]
    public void Special_monster_names_add_camp_or_anger(string entry, int type, string expected)
    {
        Shared.Of<ScriptTables>().Text = static (_, id) => id switch { 1 => "{0}/{1}", 2 => "{0}/{1}/{2}", _ => "wild" };
        LoadMonsters(new MonsterEContCS { id = 5, angry = 30, constName = entry });
        var lion = stage.Registry.CreateMonster(1, ActorInfoCreator.OfType(5), ActorStage.Center, 0);

        Assert.Equal(expected, OnLineMonsterData.CheckMonsterSpecialName(lion, "Lion", type));
    }

    [Fact]
    public void Kinds_without_a_model_row_get_default_metrics()
    {
        // The list has an empty element in the middle, which must not stop it from being read.
        stage.SetConstants((50208, "[1,,2]"));
        LoadMonsters(new MonsterEContCS());
        ActorData[] records =
        [
            new PetData(1, null), new CountDownActorData(1, null), new DragonData(1, 99), new OnLineSnareData(1, null),
            new StoneData(1, ActorInfoCreator.OfType(2)), new StoneData(1, ActorInfoCreator.OfType(3)),
        ];

        Assert.Equal([(10, 2), (10, 3), (0, 2), (0, 0), (0, 6), (0, 2)],
            records.Select(record => (record.BaseMoveSpeed, record.Height)));
    }

    [Fact]
    public void Pick_verdicts_are_tested_in_order()
    {
        stage.SetConstants((43000, "[1,2,2,3,9]"), (1, "[6,7,]"), (2, "[6,8]"));
        // The fake item table gives item 6 the type 6: a weapon.
        var item = new OnLineItemData(1, new PActorPropSet { itemProp = new() { itemId = 6, dropOwners = { 55 } } })
        {
            isPick = true,
            Quality = 2,
        };
        // Each remedy removes just the obstacle behind the current verdict. If the next verdict
        // then appears, the checks run in this order: the pick flag, the missing player, the full
        // bag, the foreign owner and the pick-up setting.
        Action[] remedies =
        [
            () => item.isPick = false,
            () => stage.AddPlayer().BagFullList = [2],
            () => stage.Registry.Player!.BagFullList = [3],
            () => UserDataManager.Instance.DBID = 55,
            () => GameSetting.SetWhiteAndBluePickState(1),
        ];
        GameSetting.SetWhiteAndBluePickState(0);

        for (var i = 0; i < remedies.Length; i++)
        {
            Assert.Equal(i + 1, item.IsItemCanBePickedByPlayer(isByAI: true));
            // The last obstacle is a setting for automatic pick-up, so a pick by hand already
            // succeeds there with 0.
            Assert.Equal(i == 4 ? 0 : i + 1, item.IsItemCanBePickedByPlayer(isByAI: false));
            remedies[i]();
        }
        Assert.Equal(0, item.IsItemCanBePickedByPlayer(isByAI: true));
    }

    /// <summary>
    /// Loads one monster row and two fixed model rows. Their heights, 2 and 6, differ so that a
    /// test can tell from the height alone which row is in use.
    /// </summary>
    void LoadMonsters(MonsterEContCS monster) => stage.Load(MonsterTable.LoadData,
        new MonsterEContCS_Assemble { monsterEContCSList = { monster } },
        new ModelInfoECont_Assemble
        {
            modelInfoEContList =
            {
                new() { id = 1, height = 2, speed = 350, flyrate = 25, shakerate = 40 },
                new() { id = 2, height = 6 },
            },
        });
}
