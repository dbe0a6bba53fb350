/*
 * Compares what the main screen shows with the server's state while a player fights, heals, dies,
 * sits and gathers. A test first sets Client, directly or through JoinBesideLion, because the
 * helpers need Mira in the world. It then acts through taps and keys, or deals damage straight on
 * the server, lets the stage run and reads panels and actors. Creatures don't wander, so distances
 * depend on the test's own moves.
 */
using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Server;
using Vorn.UI;

namespace Vorn.World.Tests;

/// <summary>Fights through the main screen: its buttons and keys, and what it shows of the server's state.</summary>
public sealed partial class ComboTests : IDisposable
{
    const uint Lion = 10003;

    readonly WorldStage stage = new(static settings => settings with { CreaturesWander = false });

    static Actor Player => ActorManager.Instance.Player!;

    /// <summary>
    /// Null until a test has joined, so joining comes first in each of them.
    /// </summary>
    GameClient Client { get; set; } = null!;

    Character Character => stage.Character("Mira");

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(1, 1006, 1001)]
    [InlineData(2, 2006, 2001)]
    public void One_press_starts_a_skill_and_the_combo_follows_with_one_number_for_each_hit(int career, int first, int combo)
    {
        var lion = JoinBesideLion(career);
        List<(int Skill, int Motion)> casts = [];
        List<long> dealt = [], shown = [];
        var life = lion.Health;
        stage.Simulation.Fights.Casting.Started += (caster, skill) =>
        {
            if (caster == Character) casts.Add((skill.Id, caster.Skills.Latest!.MotionIndex));
        };
        // Records the life really lost instead of the blow's own figure. If the lion goes from
        // 1000 to 940 and then to 910, the entries are 60 and 30.
        stage.Simulation.Fights.Damage.Dealt += (_, target, _) =>
        {
            if (target != lion) return;
            dealt.Add(life - lion.Health);
            life = lion.Health;
        };

        // The swordsman is played with the mouse and the caster with the keyboard. Both take two frames.
        if (career == 1) Client.Tap("skill_bar", "skill_1");
        else Client.Press(Key.D1);
        Assert.Equal(ECharactorStateECont.SkillState, Player.ActStateControl!.currentState);

        Dictionary<TextView, (string Text, float Scale)> numbers = [];
        // RecordNewNumbers returns true and stands first in the condition, so it runs at each
        // evaluation. Behind a condition that is still false it would be skipped, and numbers
        // would be missed.
        stage.StepUntil(() => RecordNewNumbers() && casts.Count == 5, seconds: 4);
        // Walking out of reach ends the combo after the fifth cast.
        Client.Hold(Key.S, () => stage.StepUntil(() => RecordNewNumbers() && Player.Pos.DistanceTo(lion.Position) > 3));
        // Buffs on the lion may go on hurting it, so both lists are complete only when the buffs
        // have ended and the last number has vanished.
        stage.StepUntil(() => RecordNewNumbers() && lion.Buffs.All is [] && numbers.Count == 0, seconds: 8);

        // The first skill is cast once, then the combo runs through its motions 0, 1 and 2 and
        // begins again at 0.
        Assert.Equal([(first, 0), (combo, 0), (combo, 1), (combo, 2), (combo, 0)], casts);
        Assert.InRange(dealt.Count, casts.Count, int.MaxValue);
        // Sorted, because the order in which the numbers are found on the screen needn't be that
        // of the hits.
        Assert.Equal(dealt.Order(), shown.Order());
        // The text counts the bar in use too, hence the 1 taken off. With a text of 3, a fill of
        // 0.25 and an hpline of 5, the life is (2 + 0.25) / 5, or 45 % of the maximum.
        var fullBars = int.Parse(Digits().Match(Text("targetblood", "hptext")).Value, CultureInfo.InvariantCulture) - 1;
        var fill = Panels.Fill("targetblood", "targethp");
        Assert.Equal(lion.Health, (fullBars + fill) / lion.Kind.Row.hpline * lion.MaxHealth, 0.5);
        Assert.Empty(Client.Errors);

        // A number is new when its pooled text appears, or pops to a larger size again.
        bool RecordNewNumbers()
        {
            var last = numbers;
            numbers = FlynumManager.Instance.FlyNumRoot.GetAll<TextView>().Where(static view => view.IsActuallyShowing)
                .ToDictionary(static view => view, static view => (view.GetTextContent(), view.GetScale(false).X));
            // A text that grows from 0.8 to 1.5 is a new number in a reused view, while one that
            // shrinks from 1.5 to 1.2 has been recorded already.
            shown.AddRange(numbers.Where(number => !last.TryGetValue(number.Key, out var was) || number.Value.Scale > was.Scale)
                .Select(static number => long.Parse(Digits().Match(number.Value.Text).Value, CultureInfo.InvariantCulture)));
            return true;
        }
    }

    [Fact]
    public void Removed_corpse_leaves_nothing_on_the_ground()
    {
        var lion = JoinBesideLion(career: 1);
        // Collected while the lion lives, since its actor can't be looked up once the corpse has
        // gone.
        var blots = ActorManager.Instance.GetActorByUID(lion.Uid)!.InnerGO!.GetAll<MeshRenderer>().ToList();
        // Without a renderer that is enabled now, the last check would prove nothing.
        Assert.Contains(blots, static blot => blot.Enabled);
        stage.Simulation.Fights.Damage.Deal(Character, lion, new Blow(lion.MaxHealth * 2));
        Client.StepUntil(() => ActorManager.Instance.GetActorByUID(lion.Uid) == null, seconds: 3);
        Assert.DoesNotContain(blots, static blot => blot.Enabled);
    }

    [Fact]
    public void Card_follows_the_servers_life_through_a_wound_a_heal_a_death_and_a_revival()
    {
        var lion = JoinBesideLion(career: 1);
        stage.Simulation.Fights.Damage.Deal(lion, Character, new Blow(Character.MaxHealth / 2));
        AssertCardShowsLife();

        var wounded = Character.Health;
        Client.Tap("skill_bar", "skill_5");
        stage.Wait(1.5);
        Assert.True(IsShowing("buff_row", "buff_1"));
        Assert.Equal("11", Text("skill_bar", "seconds_5"));
        // Life is compared once the buff has run out, when its whole effect is in.
        Client.StepUntil(static () => !IsShowing("buff_row", "buff_1"), seconds: 6);
        Assert.True(Character.Health > wounded);

        // Opened only so that the death has a page to close.
        Client.TapIcon("bag");
        Client.WaitForPanel("bag_view");
        stage.Simulation.Fights.Damage.Deal(lion, Character, new Blow(Character.MaxHealth * 2));
        Client.StepUntil(static () => IsShowing("revival_view", "here"), seconds: 2);
        Assert.False(Panels.IsOpen("bag_view"));
        AssertCardShowsLife();
        Client.Tap("revival_view", "here");
        // The wait inside this check also gives the revival time to reach both sides before the
        // next line.
        AssertCardShowsLife();
        Assert.False(Character.IsDead || IsShowing("revival_view", "here"));
        AssertWalks(() => Client.Press(Key.S, 0.5));
        Assert.Empty(Client.Errors);

        void AssertCardShowsLife()
        {
            stage.Wait(0.3);
            Assert.Equal($"{Character.Health} / {Character.MaxHealth}", Text("player_card", "life_text"));
            var fill = Panels.Fill("player_card", "life");
            Assert.Equal(Character.Health, fill * Character.MaxHealth, 0.5);
        }
    }

    [Fact]
    public void Sitting_player_gets_up_for_a_tap_or_a_key_and_gathers_a_herb()
    {
        Client = stage.Join("Mira");
        // Each round waits until the player has sat down again, so both inputs meet a seated
        // player.
        foreach (var walk in (Action[])[() => Client.Tap(200, 450), () => Client.Press(Key.S, 0.5)])
        {
            Client.StepUntil(static () => Player.IsThinking, seconds: 7);
            AssertWalks(walk);
            Assert.False(Player.IsThinking);
        }

        var herb = ActorManager.Instance.GetActorsByType(EActorType.Collection).Where(static one => one.ActData.collectID == 1)
            .MinBy(static one => one.Pos.DistanceTo(Player.Pos))!;
        // Kept apart, because the herb is recognised as gathered by its GUID no longer being
        // found.
        var uid = herb.GUID;
        // Selecting the herb is enough to walk there and gather it; the button is awaited but not
        // tapped.
        PlayerIToAController.Instance.SelectActor(herb);
        Client.StepUntil(static () => IsShowing("gather_button", "gather"), seconds: 5);
        Client.StepUntil(() => ActorManager.Instance.GetActorByUID(uid) == null, seconds: 5);
        Assert.Empty(Client.Errors);
    }

    [Fact]
    public void Sitting_player_stays_seated_while_nothing_happens()
    {
        Client = stage.Join("Mira");
        Client.StepUntil(static () => Player.IsThinking, seconds: 7);
        // Looks once a second, so a player who stands up is noticed within the second that the
        // message names.
        for (var second = 0; second < 40; second++)
        {
            stage.Wait(1);
            Assert.True(Player.IsThinking, $"The player stood up after {second} s.");
        }
    }

    [GeneratedRegex(@"\d+")]
    private static partial Regex Digits();

    static bool IsShowing(string panel, string id) => Panels.Element(panel, id)!.IsActuallyShowing;

    /// <summary>
    /// The panels may hold no-break spaces; with these replaced, expected texts can be written with
    /// plain ones.
    /// </summary>
    static string Text(string panel, string id) => Panels.Read(panel, id).Replace('\u00A0', ' ');

    /// <summary>The lion stands still within reach, and has enough life for any combo.</summary>
    Monster JoinBesideLion(int career)
    {
        Client = stage.Join("Mira", career);
        var lion = stage.Simulation.Population.SpawnMonster(
            Character.Map, new Spawn(0, Character.Position + (Vector3.UnitZ * 2.5f), 0, 1, Lion, 0));
        // Without a brain it neither walks off nor strikes back, so the life on both sides changes
        // only through the test.
        lion.Brain = null;
        stage.Wait(1.5);
        return lion;
    }

    /// <summary>
    /// Measures the straight distance from before the input to a second after it, so a walk started
    /// by a tap has time to get going.
    /// </summary>
    void AssertWalks(Action input)
    {
        var start = Player.Pos;
        input();
        stage.Wait(1);
        Assert.InRange(Player.Pos.DistanceTo(start), 1.5f, 10);
    }
}
