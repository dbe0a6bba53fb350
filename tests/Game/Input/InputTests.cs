/*
 * Checks how keys and touches reach the game's input code. Events are pushed into the stage's
 * headless window, a stage step lets the engine take them in, and the test then calls Update on
 * the input object it examines. A RecordingModel behind the controller notes the resulting calls,
 * so the tests compare plain lists of words. The sign-out test leaves the reading of the key to
 * the booted game instead.
 */
using Vorn.Core;
using Vorn.Engine;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class InputTests : IDisposable
{
    readonly GameStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>"+" presses a key, "-" releases it, and "|" starts the next frame.</summary>
    [Theory]
    [InlineData("+W | | -W | |", "start, move 0,1, stop")]
    [InlineData("+W | +D | | -D | |", "start, start, move 1,0, start, move 0,1")]
    [InlineData("+W +A | |", "start, move -1,0")]
    [InlineData("+D3 | -D3 |", "press 2, release 2")]
    public void Player_moves_in_the_direction_of_the_last_key(string keys, string expected)
    {
        var model = new RecordingModel();
        var keyboard = new KeyboardInput(model.StartController());
        // A change of direction takes one frame for "start", and "move" follows in the next. In
        // the second row D overrides the held W, and releasing D falls back to W with a new start.
        // Two keys in one frame give a single start, for the later one.
        foreach (var word in keys.Split(' '))
        {
            if (word != "|")
            {
                var kind = word[0] == '+' ? WindowEventKind.KeyPressed : WindowEventKind.KeyReleased;
                // The rest of the word is the name of a Key member, so D3 is the digit 3, which
                // maps to button index 2.
                stage.Window.Push(new WindowEvent(kind, Key: Enum.Parse<Key>(word[1..])));
                continue;
            }
            stage.Step();
            keyboard.Update();
        }
        Assert.Equal(expected, string.Join(", ", model.Calls));
        // With input off, a newly pressed digit must not reach the model.
        KeyboardInput.canInput = false;
        stage.Window.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: Key.D1));
        stage.Step();
        keyboard.Update();
        Assert.DoesNotContain("press 0", model.Calls);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Held_key_stops_moving_the_player_when_a_box_or_page_opens(bool isBox)
    {
        stage.BootToLogin();
        var model = new RecordingModel();
        var keyboard = new KeyboardInput(model.StartController());
        stage.Window.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: Key.W));
        stage.Step();
        keyboard.Update();
        if (isBox) MsgBoxManager.Instance.ShowMsgBox(new ShowMsgBoxReq());
        else KeyboardInput.canInput = false;
        // W is still held. The first update must report the stop, and the second must add neither
        // another stop nor a move.
        keyboard.Update();
        keyboard.Update();
        Assert.Equal(["start", "stop"], model.Calls);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    public void Tab_signs_out_only_for_a_game_master(int gmEnable, int signOuts)
    {
        stage.BootToLogin();
        var posts = 0;
        NotificationManager.Instance.AddCommand(NoticeCommand.SET_NOT_PRESERVE_UI, _ => posts++);
        Config.GmEnable = gmEnable;
        stage.Window.Push(new WindowEvent(WindowEventKind.KeyPressed, Key: Key.Tab));
        // No KeyboardInput is made here: the booted game reads the key in its own frame.
        stage.Step();
        Assert.Equal(signOuts, posts);
    }

    [Fact]
    public void Touch_on_the_immediate_GUI_does_not_reach_panels()
    {
        stage.App.World.Create("gui").Add<Cover>();
        InputManager.Instance.Init();
        var pressed = new List<object?>();
        NotificationManager.Instance.AddMessage(ENotificationInfo.OnFingerPress, (_, position) => pressed.Add(position));
        // Gives Cover a frame to draw its button before the first touch.
        stage.Step();
        // The button spans x from 0 to 100, so 50 lands on it and 150 beside it at the same
        // height; only the second may be posted.
        foreach (var x in new[] { 50, 150 })
        {
            stage.Window.Push(new WindowEvent(WindowEventKind.PointerPressed, x, 1230));
            stage.Step();
            InputManager.Instance.Update();
            // Without the release, the second touch would not be a new press.
            stage.Window.Push(new WindowEvent(WindowEventKind.PointerReleased, x, 1230));
            stage.Step();
            InputManager.Instance.Update();
        }
        Assert.Equal([new System.Numerics.Vector2(150, 1230)], pressed);
    }

    sealed class Cover : Component
    {
        protected override void OnGui() => App.Gui.Button(new Rect(0, 0, 100, 100), "");
    }
}
