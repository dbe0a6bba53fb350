/*
 * Checks dialogues with NPCs: how they open by tap, task or travel, how player and NPC stand and
 * turn, what they cover or close, and whether the texts fit. The player gets to an NPC by NavPos,
 * which runs over many steps, so a test waits until IsNav is false before it goes on. Some tests
 * start pages from Lua or hand the client a message directly, which skips the way a player would
 * take. Npc finds an actor by the same row numbers in each test.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Engine.Platform.Skia;
using Vorn.Server;
using Vorn.UI;

namespace Vorn.World.Tests;

public sealed class DialogueTests
{
    const int Elder = 1, Villager = 2, Pedlar = 3;

    static Actor Player => ActorManager.Instance.Player!;

    [Fact]
    public void Tap_on_an_npc_opens_its_dialogue_which_the_player_hears_standing_until_it_walks_away()
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 0 });
        var client = stage.Join("Mira");
        // The villager has no actor for a new player. It appears in the course of the tasks, as a
        // later test shows.
        Assert.Null(Npc(Villager));

        Visit(Pedlar);
        Assert.Equal(("Lu the Pedlar", "Farewell"), (Read("speaker"), Read("next")));
        // Seven idle seconds must not put the player into the thinking pose while it listens.
        stage.Wait(7);
        Assert.False(Player.IsThinking);
        client.Press(Key.W, seconds: 2);
        Assert.False(Panels.Shows("dialogue_view", "next"));

        Visit(Elder);
        Assert.Equal(("Elder Song", "A Stranger Arrives"), (Read("speaker"), Read("topic")));
        Assert.False(StaticModuleFunc.IsAIActive());

        // The skill buttons lie under the dialogue, so the second click of a double click on its last button falls on them.
        Assert.False(Panels.Shows("skill_bar", "skill_5"));
        client.Tap("dialogue_view", "close");
        stage.Wait(0.1);
        // A tap marked as a double click must leave the skill without a cooldown. The plain tap
        // after it starts one, which proves that the button itself works.
        client.Tap("skill_bar", "skill_5", isDoubleClick: true);
        stage.Wait(0.5);
        Assert.Equal(0, StaticModuleFunc.GetSkillRemainCD(4));
        client.Tap("skill_bar", "skill_5");
        stage.Wait(0.5);
        Assert.NotEqual(0, StaticModuleFunc.GetSkillRemainCD(4));

        Assert.Empty(client.Errors);

        void Visit(int npc)
        {
            // Stops 1 m to the side and 5.5 m short of the NPC, so that the dialogue has to be
            // opened by the tap.
            StaticModuleFunc.NavPos(Npc(npc)!.Pos - new Vector3(1, 0, 5.5f), null);
            client.StepUntil(static () => !StaticModuleFunc.IsNav());
            stage.Wait(1);
            // Aims 1 m above the NPC's feet, to hit its body and not the ground. It is computed
            // after the wait, since the camera follows the player.
            var pixel = CamManager.Instance.MainCam!.WorldToScreen(Npc(npc)!.Pos + Vector3.UnitY);
            client.Tap(pixel.X, pixel.Y);
            client.WaitForPanel("dialogue_view");
        }

        static string Read(string element) => Panels.Read("dialogue_view", element);
    }

    [Fact]
    public void Player_stands_up_for_a_dialogue_beside_the_npc_and_faces_it()
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 0 });
        var client = stage.Join("Mira");
        // The elder's place is read from the world file, so the test still fits if he is moved.
        var elder = WorldFile.Read(SampleWorld.WorldFile).Tasks[0].To.Place;
        var wardrobe = new Wardrobe(client);

        // A first stop nearer to the elder makes the short way to 1.9 lead away from him, so the
        // player arrives with its back to him.
        GoTo(1, 0);
        GoTo(1.9f, 0);
        NotificationManager.Instance.PostCommand(NoticeCommand.ENTER_THINKING);
        Assert.True(Player.IsThinking);
        OpenDialogue();
        Assert.False(Player.IsThinking);

        // Each travel ends with the player's back to the elder.
        GoTo(0, -1.5f);
        OpenDialogue();
        GoTo(0.8f, 0);
        OpenDialogue();
        wardrobe.Use(Wardrobe.Deer);
        // Mounting takes a while, and the next travel is meant to be a ride.
        client.StepUntil(static () => Player.IsOnRider);
        GoTo(0, 2);
        OpenDialogue();
        Assert.Empty(client.Errors);

        void GoTo(float x, float z)
        {
            StaticModuleFunc.NavPos(new Vector3(elder.X + x, 0, elder.Z + z), null);
            client.StepUntil(static () => !StaticModuleFunc.IsNav());
            stage.Wait(0.5);
        }

        void OpenDialogue()
        {
            LuaManager.Instance.DoString("require('tasks/npcs').visit_for_task()");
            client.StepUntil(static () => Panels.Shows("dialogue_view", "next"));
            stage.Wait(0.5);
            var toElder = Npc(Elder)!.Pos - Player.Pos;
            // The player must end up beside the elder, 1.5 to 3 m along X. At (1.9, 0) it already
            // stands there, but from (0, -1.5) or (0.8, 0) it has to be moved.
            Assert.InRange(Math.Abs(toElder.X), 1.5f, 3);
            // A dot product above 0.9 allows about 25 degrees between the two directions.
            Assert.True(Vector3.Dot(Player.Forward, toElder.Normalized()) > 0.9f);
            Assert.True(Vector3.Dot(Npc(Elder)!.Forward, -toElder.Normalized()) > 0.9f);
            client.Tap("dialogue_view", "close");
        }
    }

    [Fact]
    public void Dialogue_at_the_end_of_a_travel_replaces_the_page_that_was_opened_on_the_way()
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 0 });
        var client = stage.Join("Mira");
        LuaManager.Instance.DoString("require('tasks/task_goals').pursue()");
        client.TapIcon("bag");
        client.WaitForPanel("bag_view");
        client.WaitForPanel("dialogue_view");
        Assert.False(Panels.IsOpen("bag_view"));
    }

    [Theory]
    [InlineData("require('tasks/ending').open()")]
    [InlineData("require('world/duel').start()")]
    public void Page_that_loads_during_a_map_change_does_not_need_the_players_actor(string open)
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 0 });
        var client = stage.Join("Mira");

        // The page is requested first, so it is still loading when the transfer arrives.
        LuaManager.Instance.DoString(open);
        // The player's new actor would follow in a later message.
        client.Receive(new TransferSceneRsp { sceneId = MapIds.Cave });
        stage.Wait(0.2);

        Assert.Empty(client.Errors);
    }

    [Fact]
    public void Villager_waits_follows_and_is_still_at_the_waterfall_after_a_restart()
    {
        using var stage = new WorldStage(static settings => settings with { Bots = 0 }) { FrameLength = 0.1 };
        var mira = new NewPlayer(stage, "Mira");
        mira.PlayUntil(static () => TaskManager.Instance.CheckFinishTaskByID(2));
        var born = Npc(Villager)!.Pos;
        stage.Wait(3);
        // Exact equality is right here, since the villager must not take a single step before task
        // 3.
        Assert.Equal(born, Npc(Villager)!.Pos);

        mira.PlayUntil(static () => TaskManager.Instance.IsTaskInProgress(3));
        var longestLead = 0f;
        // The condition also serves as a probe. It notes the largest distance whenever it is
        // asked, and ends the play when the task's goal is reached.
        mira.PlayUntil(() =>
        {
            longestLead = Math.Max(longestLead, Distance());
            return TaskManager.Instance.IsTaskReach(3);
        });
        Assert.InRange(longestLead, 0, 8);

        mira.Restart();
        mira.PlayUntil(static () => Panels.Shows("dialogue_view", "next"));
        Assert.InRange(Distance(), 0, 6);
        Assert.True(Npc(Villager)!.IsEntityCreated);

        static float Distance() => Vector3.Distance(Player.Pos, Npc(Villager)!.Pos);
    }

    [Fact]
    public void Every_task_text_fits_in_both_languages()
    {
        using var stage = new WorldStage();
        // Real typefaces give the texts their true widths, and the long name makes lines that
        // contain it longer than "Mira" would.
        var client = stage.Join("Wilhelmina", platform: static () => new AppSetup { Typefaces = new SkiaTypefaces() });
        // A set, because the same text can overflow in several states or pages and should be
        // reported once.
        var overflows = new HashSet<string>();
        foreach (var language in (Language[])[Language.English, Language.Chinese])
        {
            MultiLanguageManager.Instance.SetUsingLanguage((int)language);
            foreach (var task in WorldFile.Read(SampleWorld.WorldFile).Tasks) ShowTask(task.Id);
            Show("""require("tasks/ending").open()""", "ending_view", "close");
        }
        Assert.Empty(overflows);
        Assert.Empty(client.Errors);

        void ShowTask(int task)
        {
            for (var state = 1; state <= 3; state++)
            {
                var tasks = new TaskInitRsp { doingList = { new() { taskId = task, state = state, target = new() } } };
                // Marks the earlier tasks as finished: 1 and 2 for task 3, and none for task 1.
                tasks.finishList.AddRange(Enumerable.Range(1, task - 1));
                client.Receive(tasks);
                stage.Step();
                overflows.UnionWith(Panels.OverflowingTexts());
            }
            // Task 1 is shown with its "to" side alone, the others with both sides.
            foreach (var part in task == 1 ? ["to"] : (string[])["from", "to"])
            {
                // Double braces insert C# values, and single ones belong to Lua. The script puts
                // the NPC's place where the player stands, so the dialogue doesn't depend on a
                // journey.
                Show($$"""
                    local task, position = require("task_data").tasks[{{task}}], ActorManager.Instance.Player.Pos
                    task.{{part}}.place.x, task.{{part}}.place.z = position.x, position.z
                    local offer = { task = task, button = "dialogue.claim", confirm = function() end }
                    require("tasks/dialogue").open(task.{{part}}, offer)
                    """, "dialogue_view", "next");
            }
        }

        void Show(string script, string panel, string button)
        {
            LuaManager.Instance.DoString(script);
            client.WaitForPanel(panel);
            // Reads each page before it taps on to the next, until the button disappears. The step
            // lets the panel change before it is asked again.
            while (Panels.Shows(panel, button))
            {
                overflows.UnionWith(Panels.OverflowingTexts());
                client.Tap(panel, button);
                stage.Step();
            }
        }
    }

    /// <summary>
    /// Null if the client has no such NPC at the moment, so callers that use ! must know it is
    /// there.
    /// </summary>
    static Actor? Npc(int row) => ActorManager.Instance.GetNPCByNPCType(row);
}
