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
    /// <summary>On the overlay's pages: the line of openers and closers, and the first line of commands.</summary>
    const int Top = 0, Commands = 3;

    readonly GameStage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(EGMType.Actor, 7, new string[0], "#power")]
    [InlineData(EGMType.Actor, 8, new[] { "lvl {9}" }, "#lvl {9}")]
    [InlineData(EGMType.Item, 4, new[] { "1001", "5" }, "#item 1001 5")]
    [InlineData(EGMType.Daily, 3, new string[0], "#reliveboss 0")]
    public void Commands_go_to_the_server_as_chat_texts(EGMType group, int command, string[] typed, string text)
    {
        var line = new RecordingLink();
        Shared.Of<NetworkChoice>().Network = line;
        NetworkManager.Instance.Connect("server", 1, isIp: true, callback: null);
        ShowOverlay();

        Tap(1, 0);
        Tap(Top, 2 + (int)group);
        for (var field = 0; field < typed.Length; field++)
        {
            Tap(Commands + command, field);
            stage.Window.Push(new WindowEvent(WindowEventKind.TextTyped, Text: typed[field]));
            stage.Step();
        }
        Tap(Commands + command, typed.Length);

        var packet = Assert.Single(line.Sent);
        Assert.Equal((int)EProtocol.ChannelChatReq, (packet[4] << 8) | packet[5]);
        var chat = MessageCodec.Decode<ChannelChatReq>(packet.AsSpan(6));
        Assert.Equal((1, text), (chat.channelType, chat.content!.text));
    }

    [Fact]
    public void The_hidden_overlay_comes_back_at_the_upper_left_corner()
    {
        ShowOverlay();
        Tap(0, 0);
        Tap(Top, 2);
        Assert.False(UIRoot.Instance.UICam.Enabled);
        var left = Assert.Single(Controls());
        Assert.True(Assert.Single(left).X < 100);

        Tap(0, 0);
        Assert.True(UIRoot.Instance.UICam.Enabled);
        Assert.Equal(6, Controls()[Top].Count);

        // Taken away, it leaves nothing hidden.
        Tap(Top, 2);
        Config.GmEnable = 0;
        stage.Step();
        Assert.Empty(Controls());
        Assert.True(UIRoot.Instance.UICam.Enabled);
    }

    [Fact]
    public void The_stages_of_the_start_up_are_logged_while_the_overlay_is_there()
    {
        var overlay = ShowOverlay();
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.LuaStart);
        overlay.DestroyNow();
        NotificationManager.Instance.PostMessage(ENotificationInfo.GAME_STAGE, GMComp.EStageType.OnOpenLogin);
        Assert.Equal(["LuaStart"], stage.Lines.Where(line => line.Kind == LogKind.Warning).Select(line => line.Text));
    }

    [Theory]
    [InlineData(0.4, true)]
    [InlineData(0.6, false)]
    public void Two_clicks_in_half_a_second_open_the_log(double pause, bool opens)
    {
        var corner = stage.App.World.Create("corner");
        corner.Add<DoubleClickShow>();
        var viewer = ReporterExpand.CreateReporter(corner)!;
        stage.Step();
        Tap(0, 0);
        stage.Step(0.1, (int)(pause * 10));
        Tap(0, 0);
        Assert.Equal(opens, viewer.Shown);
        ReporterExpand.Close();
        Assert.False(viewer.Shown);
    }

    [Fact]
    public void The_last_ten_places_of_an_object_are_remembered()
    {
        var moving = stage.App.World.Create("moving");
        var memory = moving.Add<DebugGameObject>();
        for (var step = 0; step < 24; step++)
        {
            // It rests every second frame.
            moving.Transform.Position = new Vector3(step / 2, 0, 0);
            stage.Step();
        }
        Assert.Equal(Enumerable.Range(2, 10).Select(x => new Vector3(x, 0, 0)), memory.positionList);
        Assert.Empty(memory.sizeDetalList);
    }

    GMComp ShowOverlay()
    {
        Config.GmEnable = 1;
        MainUpdate.Instance.CheckGMComponent();
        stage.Step(frames: 2);
        return MainUpdate.Instance.AddComponent<GMComp>();
    }

    /// <param name="line">Of the lines that have controls, from the top.</param>
    /// <param name="place">Among the controls of the line, from the left.</param>
    void Tap(int line, int place)
    {
        var found = Controls()[line][place];
        stage.Window.Push(new WindowEvent(WindowEventKind.PointerPressed, found.X, found.Y));
        stage.Step();
        stage.Window.Push(new WindowEvent(WindowEventKind.PointerReleased, found.X, found.Y));
        // The page that it leads to is known once it was drawn.
        stage.Step(frames: 2);
    }

    /// <summary>The middles of all controls, found by feeling for them as a finger does.</summary>
    List<List<Vector2>> Controls()
    {
        var (width, height) = (stage.App.Screen.Width, stage.App.Screen.Height);
        var lines = Runs(height, y => Enumerable.Range(0, width / 20).Any(column => Takes(column * 20, y)));
        return lines.ConvertAll(y => Runs(width, x => Takes(x, y)).ConvertAll(x => new Vector2(x, height - y)));

        bool Takes(float x, float y) => stage.App.Gui.Takes(new Vector2(x, height - y));
    }

    /// <summary>The middles of the stretches in which something is so. Gaps are at least four pixels wide.</summary>
    static List<int> Runs(int length, Predicate<int> isSo)
    {
        var (runs, start) = (new List<int>(), -1);
        for (var place = 0; place <= length; place += 2)
        {
            var inside = place < length && isSo(place);
            if (inside && start < 0) start = place;
            if (inside || start < 0) continue;
            runs.Add((start + place) / 2);
            start = -1;
        }
        return runs;
    }

    /// <summary>A connection that stands at once and keeps what is sent.</summary>
    sealed class RecordingLink : INetwork, ILink
    {
        public List<byte[]> Sent { get; } = [];

        public void Run(Action work) => work();

        public ILink? Connect(string host, int port, bool isIp) => this;

        public ValueTask<int> Receive(byte[] buffer) => new(new TaskCompletionSource<int>().Task);

        public ValueTask Send(byte[] packet)
        {
            Sent.Add(packet);
            return ValueTask.CompletedTask;
        }

        public void Dispose() { }
    }
}
