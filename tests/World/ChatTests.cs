/*
 * Checks the chat page by driving game clients on a WorldStage that each test gets anew and
 * disposes of afterwards. One test lets two clients talk and follows the count on the chat icon
 * and the text in the input; the other hands one client hostile messages and reads what the page
 * displays. Events and messages take effect while the stage runs, so waits come before the checks.
 */
using CusProtobuf;
using Vorn.Core;
using Vorn.Engine;

namespace Vorn.World.Tests;

public sealed class ChatTests : IDisposable
{
    readonly WorldStage stage = new();

    public void Dispose() => stage.Dispose();

    [Fact]
    public void Lines_of_others_are_news_after_the_login_and_the_page_stays_ready_to_type()
    {
        var mira = stage.Join("Mira");
        Say(mira, "Old line");
        var bo = stage.Join("Bo");
        Say(bo, "Own line");
        // Bo has no count, because one line was said before he joined and the other is his own.
        // Mira's 1 is Bo's line.
        Assert.Equal("Chat", bo.Get(static () => Icons.Caption("chat")));
        Assert.Equal("1 Chat", mira.Get(static () => Icons.Caption("chat")));

        bo.TapIcon("chat");
        bo.WaitForPanel("chat_view");
        Assert.Equal("Hello", Type("Hello"));
        bo.Tap("chat_view", "emoji_4");
        Assert.Equal("Hello[heart]!", Type("!"));
        bo.Tap("chat_view", "say");
        // The text starts from nothing because saying the line has emptied the input, and no tap
        // into the input is needed to go on.
        Assert.Equal("More", Type("More"));
        bo.Run(static () => LuaManager.Instance.DoString("require('ui/screen').close_pages()"));
        bo.TapIcon("chat");
        bo.WaitForPanel("chat_view");
        // The draft "More" outlives the closed page.
        Assert.Equal("More!", Type("!"));

        string? Type(string text)
        {
            bo.Push(new WindowEvent(WindowEventKind.TextTyped, Text: text));
            stage.Wait(0.2);
            return bo.Get(static () => Panels.Read("chat_view", "input"));
        }

        void Say(GameClient client, string text)
        {
            client.Send(new ChannelChatReq { channelType = 2, content = new() { text = text } });
            stage.Wait(0.5);
        }
    }

    [Fact]
    public void A_players_text_cannot_carry_markup_break_its_line_or_fill_the_memory()
    {
        var mira = stage.Join("Mira");
        mira.Run(static () => LuaManager.Instance.DoString("require('pages/chat').open()"));
        mira.WaitForPanel("chat_view");
        foreach (var text in new[] { new string('W', 1 << 20), "<b>W</b>\n\u2028[014#-1#Shop#42]" })
        {
            var line = new PChatMsg { sender = new PPlayerInfo { nick = "<b>\rEve" }, content = new() { text = text } };
            mira.Receive(new ChannelChatMsgRsp { channelType = 2, msgList = { line } });
        }
        stage.Wait(0.5);

        Assert.Equal("‹b> Eve", mira.Get(static () => Panels.Read("chat_view", "lines/1/nick")));
        // The newline and U+2028 each become a space, hence the two in a row.
        Assert.Equal("‹b>W‹/b>  [014#-1#Shop#42]", mira.Get(static () => Panels.Read("chat_view", "lines/1/words")));
        Assert.Empty(mira.Errors);
    }
}
