/*
 * Operates the debug overlay and the log viewer as a user would, with pointer and text events
 * pushed into the window. The tests know no coordinates: ShowOverlay brings the overlay up,
 * Controls finds what can be hit by probing the screen, and Tap clicks a control by row and
 * column. Commands are read back from RecordingLink, which stands in for the network, and the
 * other effects from the UI camera, the log lines or the component itself.
 */
using System.Numerics;
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;
using Vorn.Net;
using Vorn.Protocol;
using Vorn.UI;

namespace Vorn.Game.Tests;

public sealed class DebugToolTests : IDisposable
{
    /// <summary>Row indices on an overlay page: the open and close buttons, and the first row of commands.</summary>
    const int Top = 0, Commands = 3;

    readonly GameStage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(EGMType.Actor, 7, new string[0], "#power")]
    [InlineData(EGMType.Actor, 8, new[] { "lvl {9}" }, "#lvl {9}")]
    [InlineData(EGMType.Item, 4, new[] { "1001", "5" }, "#item 1001 5")]
    [InlineData(EGMType.Daily, 3, new string[0], "#reliveboss 0")]
    public void Commands_are_sent_to_the_server_as_chat_messages(EGMType group, int command, string[] typed, string text)
    {
        // The link has to be chosen before Connect, which obtains its connection from it.
        var line = new RecordingLink();
        Shared.Of<NetworkChoice>().Network = line;
        NetworkManager.Instance.Connect("server", 1, isIp: true, callback: null);
        ShowOverlay();

        Tap(1, 0);
        // On the page that the first tap opens, the group buttons start at the third control of
        // the top row, in the order of EGMType.
        Tap(Top, 2 + (int)group);
        // A command's input fields come first in its row, so its button has the index
        // typed.Length: 0 without input, 2 for the item command. A tap gives the field the focus
        // before the text arrives.
        for (var field = 0; field < typed.Length; field++)
        {
            Tap(Commands + command, field);
            stage.Window.Push(new WindowEvent(WindowEventKind.TextTyped, Text: typed[field]));
            stage.Step();
        }
        Tap(Commands + command, typed.Length);

        var packet = Assert.Single(line.Sent);
        // The message id is in bytes 4 and 5, high byte first, and the body starts at byte 6.
        // Single also proves that connecting sent nothing.
        Assert.Equal((int)EProtocol.ChannelChatReq, (packet[4] << 8) | packet[5]);
        var chat = MessageCodec.Decode<ChannelChatReq>(packet.AsSpan(6));
        // The text "lvl {9}" has to arrive with its braces, so typed input must not be treated as
        // a format string.
        Assert.Equal((1, text), (chat.channelType, chat.content!.text));
    }

    [Fact]
    public void Hidden_overlay_is_restored_from_the_top_left_corner()
    {
        ShowOverlay();
        Tap(0, 0);
        Tap(Top, 2);
        Assert.False(UIRoot.Instance.UICam.Enabled);
        // While the overlay is hidden, one control is left on the whole screen, and a tap on it
        // has to bring the six of the top row back.
        var left = Assert.Single(Controls());
        Assert.True(Assert.Single(left).X < 100);

        Tap(0, 0);
        Assert.True(UIRoot.Instance.UICam.Enabled);
        Assert.Equal(6, Controls()[Top].Count);

        // Removing the overlay also resets its hidden state.
        Tap(Top, 2);
        // The overlay is hidden again at this point, so the UI camera is off. Switching the
        // setting off must remove the last control and also turn the camera on, or the game's UI
        // would stay invisible.
        Config.GmEnable = 0;
        stage.Step();
        Assert.Empty(Controls());
        Assert.True(UIRoot.Instance.UICam.Enabled);
    }

    [Fact]
    public void Start_up_stages_are_logged_while_the_overlay_exists()
    {
        var overlay = ShowOverlay();
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.LuaStart);
        // From here on a stage message must leave no line. The check compares all warnings of the
        // stage, so an unrelated warning would fail it as well.
        overlay.DestroyNow();
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.OnOpenLogin);
        Assert.Equal(["LuaStart"], stage.Lines.Where(line => line.Kind == LogKind.Warning).Select(line => line.Text));
    }

    [Theory]
    [InlineData(0.4, true)]
    [InlineData(0.6, false)]
    public void Double_click_within_half_a_second_opens_the_log(double pause, bool opens)
    {
        var corner = stage.App.World.Create("corner");
        corner.Add<DoubleClickShow>();
        var viewer = ReporterExpand.CreateReporter(corner)!;
        stage.Step();
        Tap(0, 0);
        // The pause is cut into steps of 0.1 s: four for 0.4 and six for 0.6. The frames stepped
        // by Tap come on top, so the values keep a distance from the limit of half a second.
        stage.Step(0.1, (int)(pause * 10));
        Tap(0, 0);
        Assert.Equal(opens, viewer.Shown);
        ReporterExpand.Close();
        Assert.False(viewer.Shown);
    }

    [Fact]
    public void Last_ten_positions_of_an_object_are_recorded()
    {
        var moving = stage.App.World.Create("moving");
        var memory = moving.Add<DebugGameObject>();
        for (var step = 0; step < 24; step++)
        {
            // The object stands still every second frame.
            moving.Transform.Position = new Vector3(step / 2, 0, 0);
            stage.Step();
        }
        // Over 24 frames x takes the values 0 to 11, each for two frames. Repeats are not stored,
        // so the last ten entries are 2 to 11; with repeats they would be 7 to 11 twice.
        Assert.Equal(Enumerable.Range(2, 10).Select(x => new Vector3(x, 0, 0)), memory.positionList);
        Assert.Empty(memory.sizeDetalList);
    }

    GMComp ShowOverlay()
    {
        Config.GmEnable = 1;
        MainUpdate.Instance.CheckGMComponent();
        stage.Step(frames: 2);
        // This has to return the overlay that already exists. A second one would log LuaStart
        // twice in the test of the start-up stages, and destroying it would leave the first one
        // listening.
        return MainUpdate.Instance.AddComponent<GMComp>();
    }

    /// <param name="line">Index among the rows that have controls, from the top.</param>
    /// <param name="index">Index of the control in its row, from the left.</param>
    void Tap(int line, int index)
    {
        // The screen is probed anew for each tap, because the rows and columns differ from page to
        // page.
        var found = Controls()[line][index];
        // Press and release go into separate frames, so that the overlay sees them one after the
        // other.
        stage.Window.Push(new WindowEvent(WindowEventKind.PointerPressed, found.X, found.Y));
        stage.Step();
        stage.Window.Push(new WindowEvent(WindowEventKind.PointerReleased, found.X, found.Y));
        // The next page's controls can be hit only after the page has been drawn.
        stage.Step(frames: 2);
    }

    /// <summary>Returns the centre of every control, found by hit testing the screen.</summary>
    List<List<Vector2>> Controls()
    {
        var (width, height) = (stage.App.Screen.Width, stage.App.Screen.Height);
        // Finds the rows first, by probing every 20 pixels across at each height, and then the
        // controls along the centre line of each row. A control less than 20 pixels wide could
        // fall between two probes. Heights are counted from the top here, while hit tests and
        // results take height - y.
        var lines = RangeCentres(height, y => Enumerable.Range(0, width / 20).Any(column => Takes(column * 20, y)));
        return lines.ConvertAll(y => RangeCentres(width, x => Takes(x, y)).ConvertAll(x => new Vector2(x, height - y)));

        bool Takes(float x, float y) => stage.App.Gui.HitTest(new Vector2(x, height - y));
    }

    /// <summary>Returns the centre of each range where the predicate holds. Gaps are at least four pixels wide.</summary>
    static List<int> RangeCentres(int length, Predicate<int> predicate)
    {
        var (runs, start) = (new List<int>(), -1);
        for (var offset = 0; offset <= length; offset += 2)
        {
            // The end of the screen counts as outside, which closes a range that reaches it. With
            // length 10 and hits from 6 on, the range starts at 6, closes at 10 and gives 8.
            var inside = offset < length && predicate(offset);
            if (inside && start < 0) start = offset;
            if (inside || start < 0) continue;
            runs.Add((start + offset) / 2);
            start = -1;
        }
        return runs;
    }

    /// <summary>A link that connects immediately and records what is sent.</summary>
    sealed class RecordingLink : INetwork, ILink
    {
        public List<byte[]> Sent { get; } = [];

        /// <summary>
        /// Runs the work at once on the caller's thread, so the tests need not wait for a
        /// background thread.
        /// </summary>
        public void Run(Action work) => work();

        public ILink? Connect(string host, int port, bool isIp) => this;

        /// <summary>
        /// The task never completes: the link stays open, and no data or end of stream ever
        /// arrives.
        /// </summary>
        public ValueTask<int> Receive(byte[] buffer) => new(new TaskCompletionSource<int>().Task);

        public ValueTask Send(byte[] packet)
        {
            Sent.Add(packet);
            return ValueTask.CompletedTask;
        }

        public void Dispose() { }
    }
}
